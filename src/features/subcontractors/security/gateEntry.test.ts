import { expect, it } from 'vitest'
import { levelOf, type SubcontractorSecurityEntry } from './gateEntry'

const base = { finalState: 'APPROVED', subcontractorJobState: 'IN_PROGRESS' } as SubcontractorSecurityEntry

it.each<[Partial<SubcontractorSecurityEntry>, string]>([
  [{}, 'success'],
  [{ finalState: 'UNDEFINED' }, 'error'],
  [{ training: { completed: false } }, 'error'],
  [{ training: {} }, 'error'],
  [{ training: { completed: true } }, 'success'],
  [{ subcontractorJobState: 'AWAITING_FOR_JOB_DEFINITION' }, 'error'],
  [{ subcontractorJobState: 'APPROVED' }, 'info'],
  [{ subcontractorJobState: 'APPROVED', finalState: 'EXPIRED' }, 'error'],
  [{ subcontractorJobState: 'SUSPENDED' }, 'success'],
])('%o stands out as "%s"', (fields, level) => expect(levelOf({ ...base, ...fields })).toBe(level))
