import { isMadeOf } from '@/core/records/madeOf'
import { serviceMessages } from '@/core/serviceMessages'
import { confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { isRecord, isRecordWrite } from './calls'
import { offline } from './hooks'
import { isRepeatable, isUnanswered, startsSomething } from './repeatable'
import type { HttpAnswer, RequestConfig, RestCall, ServiceDef } from './types'

type Row = ServiceDef | null

/** What the operator of the service does with tenants has a road of its own. */
const isOperatorWrite = ({ method, url }: RequestConfig) => method !== 'GET' && url.includes('/admin/')

/** A GET may act too; its pattern then has a success message. */
export const changesSomething = (row: Row, config: RequestConfig): boolean =>
  isRecordWrite(config.method, config.url) ||
  isOperatorWrite(config) ||
  startsSomething(config) ||
  !!(row && serviceMessages.find(`${row.name}.success`))

/** Nobody can tell whether the server has done what it was asked for. */
export const mayBeDone = (row: Row, { config, ...answer }: HttpAnswer): boolean =>
  isUnanswered(answer) && !config.sentOffline && !config.unattended && changesSomething(row, config)

/** Whose document or request it is, for one. */
const subjectsOf = (data: unknown) =>
  isRecord(data)
    ? [data.relatedEntityRef, data.contextEntityRef].map((one) => isRecord(one) && one._id)
    : null

/**
 * A write that is repeated with corrected values is the same call; a query for something else is not, and neither is
 * what is said of another record.
 */
export const callId = ({ method, url, params, data }: RequestConfig): string =>
  JSON.stringify([method, url, params, /\/(query|count|report)\b/.test(url) ? data : subjectsOf(data)])

/** How often something was clicked, typed or dropped. What follows without a press is still the same action. */
let presses = 0
for (const type of ['click', 'keydown', 'drop'])
  window.addEventListener(type, () => presses++, { capture: true })

const fieldsIn = (data: unknown): [name: string, value: unknown][] => Object.entries({ ...(data as object) })

interface Doubt extends Pick<RestCall, 'findOutcome'> {
  press: number
  data: unknown
  /** The fields that the first of its attempts has sent, as text. */
  first: ReadonlySet<string>
  question?: Promise<boolean>
}

/** Calls of this page that may be done and must not be done twice. */
const doubts = new Map<string, Doubt>()

/** Deletions that got no answer. */
const lostDeletions = new Set<string>()

function doubtAbout(config: RequestConfig): Doubt | undefined {
  const doubt = doubts.get(callId(config))
  return doubt && doubt.press < presses ? doubt : undefined
}

async function askAgain({ findOutcome }: Doubt, isMissing?: boolean): Promise<boolean> {
  // What was sent first may have been corrected since. A device without a connection answers with what it knows.
  const isNowhere = isMissing && (await findOutcome?.().catch(() => {})) === null && !offline.isOffline()
  return confirm({
    title: t('SERVICE_MESSAGES.MAY_BE_DONE.AGAIN_TITLE'),
    message: t(`SERVICE_MESSAGES.MAY_BE_DONE.${isNowhere ? 'NOT_FOUND' : 'AGAIN_MESSAGE'}`),
    confirmLabel: t('SERVICE_MESSAGES.MAY_BE_DONE.AGAIN'),
    confirmStyle: 'danger',
    cancelLabel: t('ACTIONS.CANCEL'),
  })
}

/** Keeps a call whose answer was lost from being sent by the next press without a question. */
export const repeats = {
  isDoubtful: (config: RequestConfig): boolean => !isRepeatable(config) && !!doubtAbout(config),

  /**
   * Calls that one press sends together are asked about once. `isMissing` says that such a call was looked for, and
   * that the server has nothing.
   */
  async confirm(config: RequestConfig, isMissing?: boolean): Promise<boolean> {
    const doubt = doubtAbout(config)
    if (!doubt) return true
    doubt.question ??= askAgain(doubt, isMissing).finally(() => (doubt.question = undefined))
    return doubt.question
  },

  /** What was found may have been made by an earlier attempt, which the user has corrected since. */
  lacksCorrections(config: RequestConfig, found: unknown): boolean {
    const first = doubtAbout(config)?.first
    const corrected = fieldsIn(config.data).filter((field) => first && !first.has(JSON.stringify(field)))
    return !isMadeOf(found, Object.fromEntries(corrected))
  },

  noteSuccess(config: RequestConfig): void {
    if (doubtAbout(config)) doubts.delete(callId(config))
  },

  noteFailure(row: Row, failure: HttpAnswer, findOutcome?: RestCall['findOutcome']): void {
    const { config } = failure
    if (config.method === 'DELETE' && mayBeDone(row, failure)) lostDeletions.add(callId(config))
    // Nobody has pressed anything for a silent one.
    if (!config.showError || !mayBeDone(row, failure) || isRepeatable(config)) return
    const { data } = config
    const id = callId(config)
    const first = doubts.get(id)?.first ?? new Set(fieldsIn(data).map((field) => JSON.stringify(field)))
    doubts.set(id, { press: presses, data, first, findOutcome })
  },

  /** The form that has sent this is closed: what comes next is another entry. */
  endEntry(data: unknown): void {
    for (const [id, doubt] of doubts) if (doubt.data === data) doubts.delete(id)
  },

  /** What is missing by now was deleted, though the answer to the first attempt was lost. */
  wasDeleted: ({ config, status }: HttpAnswer): boolean =>
    status === 404 && lostDeletions.has(callId(config)),

  /** For whoever leaves the page. */
  forget(): void {
    doubts.clear()
    lostDeletions.clear()
  },
}
