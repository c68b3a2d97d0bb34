import {
  type CategoryDuration,
  fixedMinutesOf,
  type SessionSpec,
  type SpecDuration,
  type TrainingCategory,
  type TrainingSession,
} from '../training/trainingSession'

const minute = 60_000

export const minutesFromMilliseconds = (milliseconds?: number | null): number =>
  (Number(milliseconds) || 0) / minute

/** Totals are whole minutes. A value that is no number leaves the session as it was. */
export function writeSessionDurationFromMinutes(session: TrainingSession, minutes?: number | null): void {
  const whole = Math.trunc(minutes ?? NaN)
  if (!(whole >= 0)) return
  session.durationInMilliseconds = whole * minute
  session.durationInMinutes = whole
}

export function ensureSpecDuration(session: TrainingSession, specId: string): SpecDuration {
  session.specDurations ??= {}
  session.specDurations[specId] ??= { duration: 0, categoryDurations: [] }
  // Read again: an assignment answers with the bare object, whose changes no screen would see.
  const entry = session.specDurations[specId]!
  entry.duration ??= 0
  entry.categoryDurations ??= []
  return entry
}

const isSameId = (one?: string | number, other?: string | number) => String(one) === String(other)

export const findCategoryDurationEntry = (
  entry: SpecDuration | undefined,
  categoryId?: string | number,
): CategoryDuration | undefined =>
  entry?.categoryDurations?.find(({ categoryRef }) => isSameId(categoryRef?._id, categoryId))

/** Equal shares; the last one has what rounding left, never less than nothing. */
export function evenShares(total: number, count: number): number[] {
  const share = Math.round(total / count)
  let left = total
  return Array.from({ length: count }, (_, index) => {
    const own = index === count - 1 ? left : Math.min(share, left)
    left -= own
    return own
  })
}

/**
 * Shares by parts of a whole, each rounded up. The last one takes less where that is too much; if nothing is
 * left for it, it halves the share before it. The sum is below the total when parts are missing.
 */
export function weightedShares(total: number, parts: readonly { part: number; whole: number }[]): number[] {
  // Multiplied first: a third of 90 has to be 30, not a trace more.
  const shares = parts.map(({ part, whole }) => Math.ceil((total * part) / whole))
  const last = shares.length - 1
  const others = shares.slice(0, -1).reduce((sum, share) => sum + share, 0)
  if (last < 0 || others + shares[last]! <= total) return shares
  const rest = total - others
  if (rest > 0) shares[last] = rest
  else if (last >= 2) shares[last] = shares[last - 1] = shares[last - 1]! / 2
  else return [total, 0]
  return shares
}

function allocateEvenly(entry: SpecDuration): void {
  const shares = evenShares(entry.duration ?? 0, entry.categoryDurations.length)
  entry.categoryDurations.forEach((category, index) => (category.duration = shares[index]!))
}

const sumOf = (entries: readonly { duration?: number | null }[]): number =>
  entries.reduce((sum, { duration }) => sum + (Number(duration) || 0), 0)

/** Spreads the minutes of a training over its topics, in the proportions that the training gives them. */
export function allocateSpecTotal(session: TrainingSession, spec: SessionSpec, total: number): void {
  const entry = ensureSpecDuration(session, spec._id!)
  const own = spec.defaultTrainingCategories ?? []
  if (!own.length) {
    entry.duration = total
    allocateEvenly(entry)
    return
  }
  const whole = fixedMinutesOf(spec) ?? 0
  const entries = entry.categoryDurations
  const parts = entries.map(({ categoryRef }) => {
    const part = own.find(({ _id }) => isSameId(_id, categoryRef._id))?.defaultDurationMins
    return part && whole > 0 ? { part, whole } : { part: 1, whole: entries.length }
  })
  const shares = weightedShares(total, parts)
  entries.forEach((category, index) => (category.duration = shares[index]!))
  entry.duration = sumOf(entries)
}

/** Splits the session's total anew, for other minutes than before. */
export function allocateSessionTotal(session: TrainingSession, specs: readonly SessionSpec[]): void {
  const all = Object.values(session.specDurations ?? {})
  const share = Math.trunc(minutesFromMilliseconds(session.durationInMilliseconds) / all.length)
  for (const entry of all) entry.duration = share
  for (const spec of specs) if (session.specDurations?.[spec._id!]) allocateSpecTotal(session, spec, share)
}

/** Gives each of the chosen trainings its topics. */
export function ensureSpecDurations(session: TrainingSession, specs: readonly SessionSpec[]): void {
  for (const { _id, defaultTrainingCategories = [] } of specs) {
    const entry = ensureSpecDuration(session, _id!)
    for (const category of defaultTrainingCategories)
      if (!findCategoryDurationEntry(entry, category._id))
        entry.categoryDurations.push({
          categoryRef: category,
          duration: Math.max(0, category.defaultDurationMins ?? 0),
        })
  }
}

/** Other trainings were chosen: each gets its topics and its share of the session. */
export function shareSessionTotal(session: TrainingSession, specs: readonly SessionSpec[]): void {
  ensureSpecDurations(session, specs)
  const share = Math.ceil(minutesFromMilliseconds(session.durationInMilliseconds) / specs.length)
  for (const spec of specs) allocateSpecTotal(session, spec, share)
}

export function sumCategoriesIntoSpec(entry: SpecDuration): void {
  entry.duration = sumOf(entry.categoryDurations)
}

export const sumSpecDurationsMinutes = ({ specDurations = {} }: TrainingSession): number =>
  sumOf(Object.values(specDurations))

/** Takes one of the training's own topics out of the session, or back in; the others share its minutes. */
export function toggleCategory(
  session: TrainingSession,
  spec: SessionSpec,
  category: TrainingCategory,
): void {
  const entry = ensureSpecDuration(session, spec._id!)
  const present = findCategoryDurationEntry(entry, category._id)
  if (present) entry.categoryDurations.splice(entry.categoryDurations.indexOf(present), 1)
  else entry.categoryDurations.push({ categoryRef: category, duration: 0 })
  allocateSpecTotal(session, spec, entry.duration ?? 0)
}

/** A topic of the session alone, for a training that has none. */
export function addOwnCategory(entry: SpecDuration): void {
  const numbers = entry.categoryDurations
    .map(({ categoryRef }) => Number(categoryRef._id))
    .filter(Number.isFinite)
  const _id = Math.max(0, ...numbers) + 1
  entry.categoryDurations.push({ categoryRef: { name: '', _id, _class: '.TrainingCategory' }, duration: 0 })
}
