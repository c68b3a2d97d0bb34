import type { SessionSpec, TrainingSession } from '../training/trainingSession'

type Durations = TrainingSession['specDurations']

/** A session from elsewhere may not name the topics: all of the training are taught. */
function topicsOf({ _id = '', defaultTrainingCategories }: SessionSpec, durations: Durations) {
  const entry = durations?.[_id]
  if (!entry) return defaultTrainingCategories ?? []
  return (entry.categoryDurations ?? []).map(({ categoryRef }) => categoryRef ?? {})
}

/** Changes with what is taught, and not with how long it takes. */
export const buildSubjectsSourceKey = (specs: readonly SessionSpec[], durations: Durations): string =>
  specs
    .map((spec) => {
      const topics = topicsOf(spec, durations).map(({ _id = '', name = '' }) => `${_id}:${name}`)
      return `${spec._id ?? ''}[${topics.join(',')}]`
    })
    .join('|')

/** Topics of a regulation have the training's code in their number already. */
function linesOf(spec: SessionSpec, durations: Durations): string[] {
  const { code, description, defaultTrainingCategories } = spec
  const topics = topicsOf(spec, durations)
  const isDefined = !!defaultTrainingCategories?.length
  if (!isDefined && !topics.length) return description ? [description] : []
  const prefix = isDefined || !code ? '' : `${code}.`
  return topics.map(({ _id = '', name = '' }) => `${prefix}${_id}. ${name}`)
}

/** A training whose first line begins with a number stands before the others, by that number. */
function numberOf([first = '']: readonly string[]): number {
  const start = first.split('.')[0]!
  return /^\d+$/.test(start) ? Number(start) : Infinity
}

/** What is taught in a session, as it is printed: a line for each topic. */
export function subjectsOf(specs: readonly SessionSpec[], durations: Durations): string {
  const groups = specs.map((spec) => linesOf(spec, durations)).filter(({ length }) => length)
  const ordered = groups.toSorted((one, other) => {
    const [first, second] = [numberOf(one), numberOf(other)]
    return first === second ? 0 : first - second
  })
  return ordered
    .flat()
    .map((line) => ` - ${line}`)
    .join('\n')
}
