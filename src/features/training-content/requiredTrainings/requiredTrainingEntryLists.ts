/*
 * Flattens the sufficiency results of a trainee into one list of entries, either of what is still
 * open or of what is done. Both exported functions only choose which two fields of a result to
 * read; `entriesOf` does the filtering, ordering and typing for them.
 */
import type { TraineeContent, TrainingSufficiencyResult } from '../onlineTraining'

/** One training or course of a trainee. */
export interface RequiredTrainingEntry {
  /** What it was taken from. */
  sufficiency: TrainingSufficiencyResult
  spec: TraineeContent
  channel: 'videoList' | 'lms'
}

type Contents = (TraineeContent | null)[] | undefined
type Results = readonly (TrainingSufficiencyResult | null)[] | null | undefined

/**
 * Used only for contents that name neither a `type` nor a `_class`.
 */
const defaultTypes = {
  videoList: 'com.halvestor.tulan.model.training.CustomTrainingSpec',
  lms: 'com.halvestor.tulan.model.lms.spec.LmsCourse',
}

function entriesOf(
  results: Results,
  contentsOf: (result: TrainingSufficiencyResult) => Record<RequiredTrainingEntry['channel'], Contents>,
): RequiredTrainingEntry[] {
  // Anything but an array, such as null or an empty object, gives an empty list.
  if (!Array.isArray(results)) return []
  const given = results.filter((result): result is TrainingSufficiencyResult => !!result)
  // The order holds within each result: one with s1 and course c1, followed by one with s3, gives
  // s1, c1, s3.
  return given.flatMap((sufficiency) => {
    const contents = contentsOf(sufficiency)
    return (['videoList', 'lms'] as const).flatMap((channel) =>
      (contents[channel] ?? [])
        .filter((spec): spec is TraineeContent => !!spec)
        .map((spec) => {
          // With `||`, an empty type falls through to the next candidate too.
          const type = spec.type || spec._class || defaultTypes[channel]
          // The type goes into a copy, so the content inside `sufficiency` stays as it was.
          return { sufficiency, spec: { ...spec, type }, channel }
        }),
    )
  })
}

/** What a trainee still has to do, trainings before courses. */
export const listUncompletedTrainingEntries = (results: Results): RequiredTrainingEntry[] =>
  entriesOf(results, ({ uncompletedTrainingSpecs, uncompletedLmsCourses }) => ({
    videoList: uncompletedTrainingSpecs,
    lms: uncompletedLmsCourses,
  }))

export const listCompletedTrainingEntries = (results: Results): RequiredTrainingEntry[] =>
  entriesOf(results, ({ completedTrainingSpecs, completedLmsCourses }) => ({
    videoList: completedTrainingSpecs,
    lms: completedLmsCourses,
  }))
