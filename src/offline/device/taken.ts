import { databaseStore, inEach } from './answerStores'
import { type Change, lastOfEach } from './patching'

/** A write that the server has taken. Answers that were on their way meanwhile lack it. */
export interface Taken {
  entityPath: string
  at: number
  changes: Change[]
}

const prefix = 'taken '
/** No read is on its way for longer. */
const longestRead = 10 * 60_000

/** By pages and worker. */
export async function takenLately(): Promise<Taken[]> {
  const kept = await inEach([databaseStore], async (store) =>
    Promise.all((await store.keys(prefix)).map((key) => store.get(key))),
  )
  const taken = kept.flat().flatMap((one) => (one?.data ?? []) as Taken[])
  return taken.filter(({ at }) => Math.abs(Date.now() - at) < longestRead)
}

export async function noteTaken(url: string, taken: Taken): Promise<void> {
  const earlier = (await takenLately()).filter(({ entityPath }) => entityPath === taken.entityPath)
  const note = { cacheKey: prefix + taken.entityPath, url, cleanUrl: '', method: '', timestamp: taken.at }
  await inEach([databaseStore], (store) => store.put({ ...note, data: [...earlier, taken] }))
}

/** One for each record of the type. */
export const changesSince = (moment: number, taken: Taken[], type: string): Change[] =>
  lastOfEach(
    taken.flatMap(({ entityPath, at, changes }) => (entityPath === type && at > moment ? changes : [])),
  )
