import { offline } from '@/core/http/hooks'
import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { get, NoRecord, post } from '@/core/records/requests'
import { stored } from '@/core/storage'
import { clock } from '@/ui/clock'
import type { SubcontractorEntityDocumentStateDto, SubcontractorSecurityEntry } from './gateEntry'

export type GateKind = 'subcontractor-employee' | 'subcontractor-machinery'

const lastRead = stored<number>('gateReadAt')

/** When the server was last asked who may enter. */
export const gateReadAt = (): number => lastRead.load() ?? clock.now()

/** Those of current jobs; without a connection, as they were when the device last read them. */
export async function readGate(kind: GateKind): Promise<SubcontractorSecurityEntry[]> {
  const entries = await entityService.customQuery<unknown>(kind, 'query/relevant', {})
  if (!Array.isArray(entries)) throw new NoRecord(true)
  if (!offline.isOffline()) lastRead.save(clock.now())
  return entries
}

/** Nobody who is scanned is let in by what a device remembers. */
async function readForScan(kind: GateKind): Promise<SubcontractorSecurityEntry[]> {
  const entries = await readGate(kind)
  if (offline.isOffline()) throw new NoRecord(true)
  return entries
}

let early: { kind: GateKind; askedAt: number; answer: Promise<SubcontractorSecurityEntry[]> } | undefined
/** A page that didn't open leaves its answer behind, which says nothing about whoever comes later. */
const longestOpening = 10_000

/** Asks while the page of whom the guard has scanned is still opening. */
export function askEarly(kind: GateKind): void {
  const answer = readForScan(kind)
  answer.catch(() => {})
  early = { kind, askedAt: clock.now(), answer }
}

export function askGate(kind: GateKind): Promise<SubcontractorSecurityEntry[]> {
  const isForThis = early?.kind === kind && clock.now() - early.askedAt < longestOpening
  const answer = isForThis ? early!.answer : readForScan(kind)
  early = undefined
  return answer
}

export async function preCacheGate(): Promise<void> {
  if (page.user?.hasRole('SECURITY'))
    await Promise.all([readGate('subcontractor-employee'), readGate('subcontractor-machinery')])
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
