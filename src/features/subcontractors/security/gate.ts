import { offline } from '@/core/http/hooks'
import { entityService } from '@/core/records/entityService'
import { get, NoRecord, post } from '@/core/records/requests'
import type { SubcontractorEntityDocumentStateDto, SubcontractorSecurityEntry } from './gateEntry'

export type GateKind = 'subcontractor-employee' | 'subcontractor-machinery'

/** Those of current jobs. Nobody is let in by what a device remembers. */
export async function readGate(kind: GateKind): Promise<SubcontractorSecurityEntry[]> {
  if (offline.isOffline()) throw new NoRecord(true)
  return entityService.customQuery(kind, 'query/relevant', {})
}

export const kindOf = ({ entity }: SubcontractorSecurityEntry): GateKind =>
  entity.type?.toLowerCase().includes('machinery') ? 'subcontractor-machinery' : 'subcontractor-employee'

export const readProblem = (
  entry: SubcontractorSecurityEntry,
): Promise<SubcontractorEntityDocumentStateDto | null> =>
  post(`${kindOf(entry)}/query/document-state-detail`, {
    data: { entityId: entry.entity._id, jobId: entry.subcontractorJobRef._id },
    cacheable: false,
  })

const messages = { qr: 'job-start-sms', training: 'job-training-sms' }
export type MessageKind = keyof typeof messages

/** True once the message is on its way. */
export const sendSms = async (entityId: string, kind: MessageKind, phone: string): Promise<boolean> =>
  !!(await get([`subcontractor-employee/send/${messages[kind]}`, entityId, phone], { cacheable: false }))
