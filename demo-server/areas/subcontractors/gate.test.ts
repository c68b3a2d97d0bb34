/*
 * Tests `canEnter` alone, without a server, by changing one condition at a time.
 */
import { expect, it } from 'vitest'
import { daysAgo } from '../../seed/random.ts'
import { canEnter } from './gate.ts'

type Admission = Parameters<typeof canEnter>[0]

/**
 * Negative arguments lie ahead: this job began yesterday and is due tomorrow.
 */
const running = { jobState: 'IN_PROGRESS', startDate: daysAgo(1), dueDate: daysAgo(-1) }
const admitted: Admission = { job: running, finalState: 'APPROVED', prohibitionStates: ['NOT_PROHIBITED'] }

// Each row overrides fields of `admitted`, which passes by itself; a missing training doesn't keep
// anybody out.
it.each<[Partial<Admission>, boolean]>([
  [{}, true],
  [{ training: { completed: true } }, true],
  [{ training: { completed: false } }, false],
  [{ finalState: 'UNDEFINED' }, false],
  [{ prohibitionStates: ['NOT_PROHIBITED', 'PROHIBITED'] }, false],
  [{ job: { ...running, jobState: 'APPROVED' } }, false],
  [{ job: { ...running, startDate: daysAgo(-0.5) } }, false],
  [{ job: { ...running, dueDate: daysAgo(0.5) } }, false],
])('%o may enter: %s', (fields, may) => expect(canEnter({ ...admitted, ...fields })).toBe(may))
