import type { RecordAddress } from '@/catalog'
import { page } from '@/core/page'
import { clock } from '@/ui/clock'
import type { EntityQuery } from './entityQuery'
import { isMadeOf } from './madeOf'
import { post } from './requests'
import type { QueryAnswer, TulanRecord } from './types'

/** The clocks of device and server differ. */
const tolerance = 3_600_000

const answeredKey = 'answeredCreations'

/** Records whose creation was answered, also before a reload: another one with the same contents isn't the missing one. */
function answeredIds(): string[] {
  try {
    return JSON.parse(sessionStorage.getItem(answeredKey) ?? '[]') as string[]
  } catch {
    return []
  }
}
const answered = new Set(answeredIds())

export function noteCreated(record: TulanRecord | null): void {
  if (!record?._id) return
  answered.add(record._id)
  try {
    sessionStorage.setItem(answeredKey, JSON.stringify([...answered].slice(-200)))
  } catch {
    // Full or switched off: it is known until the next reload.
  }
}

/** This user's records of the last hour whose creation was not answered here, the newest first. */
export async function unansweredRecords<Kind extends TulanRecord>(
  address: RecordAddress,
  creationDate = clock.now(),
  /** What the type's query can't do without. */
  words?: EntityQuery,
): Promise<Kind[]> {
  if (!page.user) return []
  const creationDateFrom = Math.min(creationDate, clock.now()) - tolerance
  const answer = await post<Kind[] | QueryAnswer<Kind> | null>(`${address}/query`, {
    data: {
      ...words,
      createdByActorIds: [page.user._id],
      creationDateFrom,
      sort: { field: 'creationDate', inverse: true },
      notPaged: true,
    },
    cacheable: false,
    showError: false,
  })
  const list = Array.isArray(answer) ? answer : (answer?.list ?? [])
  // Some types answer with all their records.
  const isNew = ({ creationDate: made }: Kind) => !(Number(made) < creationDateFrom)
  return list.filter((one) => one._id && !answered.has(one._id) && isNew(one))
}

/** Tells records apart that have the same contents, as by what refers to them. */
export type IsOther = (found: TulanRecord) => Promise<boolean>

/**
 * What the server has made of a new record when the answer was lost. One with an id of its own need not be looked for:
 * sent again, it is stored once.
 */
export async function findCreated<Kind extends object>(
  address: RecordAddress,
  sent: Kind,
  isOther?: IsOther,
): Promise<Kind | undefined> {
  const { _id, creationDate, templateRiskDataScope }: TulanRecord & EntityQuery = sent
  if (_id) return undefined
  const found = await unansweredRecords<Kind & TulanRecord>(address, creationDate, { templateRiskDataScope })
  for (const one of found) if (isMadeOf(one, sent) && !(await isOther?.(one))) return one
  return undefined
}

/** For the call that makes a record: it may be corrected in its form before it is looked for. */
export function outcomeOf<Kind extends object>(address: RecordAddress, record: Kind, isOther?: IsOther) {
  const sent = JSON.stringify(record)
  return async () => (await findCreated(address, JSON.parse(sent) as Kind, isOther)) ?? null
}
