/*
 * Fills in a sample course with a single forklift video that an attendance check interrupts. The
 * video record is stored first, since the course item refers to it. The course is then put
 * together as a plain object, expanded, given its derived fields and stored.
 */
import * as lms from '../../../src/features/lms/course/lmsItemModel.ts'
import { resolveVideoDurationSec } from '../../../src/features/lms/playback/durations.ts'
import { defineArea, type SeedContext } from '../../areas.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { hostedVideo } from '../training-content/sampleVideos.ts'
import { expandCompiledVideos } from './compiledVideos.ts'
import { derivedFields } from './courses.ts'

/** A course whose video is long enough to be interrupted by attendance checks. */
function addCourse({ samples, sites: [provider] }: SeedContext): void {
  const creationDate = at(30)
  const video = samples.add('video-resource', provider, {
    ...hostedVideo('forklift.webm'),
    name: 'Forklift ile güvenli çalışma',
    description: 'Vardiya öncesi kontrolden park etmeye kadar on bir kural. Sessizdir.',
    durationInMilliseconds: 330_000,
    creationDate,
  })
  // One id serves as both ids of the item and as the logical key of its compiled video.
  const id = namedRecordId('course item forklift')
  // The figures have to fit together: 330,000 ms are the 330 seconds that must be viewed, and an
  // interval of 300 seconds fits into them once, as 600 would lie past the end.
  const item: lms.LmsVideoItem = {
    _class: lms.LmsVideoItem,
    id,
    _id: id,
    order: 0,
    ownerId: provider.ownerId,
    skippable: false,
    archived: false,
    creationDate,
    traineeDirections: 'Beş dakika sonra orada olduğunuzu doğrulamanız istenecek.',
    videoRef: { ...refTo('video-resource', video), durationInMilliseconds: 330_000 },
    minViewDurationSec: 330,
    attendanceIntervalSec: 300,
    compiledVideoLogicalKey: id,
    attendanceGateSpecs: [
      {
        _class: lms.UserDataCompareUserAttendenceCheckpointCourseItem,
        logicalKey: namedRecordId('checkpoint forklift'),
        skippable: false,
        presentWithinSec: 60,
        validationField: 'SURNAME',
      },
    ],
  }
  // The required active time of 300,000 ms stays below the 330 seconds of the video, so watching
  // it once is enough.
  const course: lms.LmsCourse = {
    name: 'Forklift operatörleri için güvenlik',
    state: 'Published',
    revisionNumber: 1,
    sequentialOnly: true,
    allowResume: true,
    requirementStrategy: { _class: '.CompanyScaleRequiredRequirementStrategy' },
    requiredTotalActiveDurationMs: 300_000,
    sections: [
      {
        sectionId: namedRecordId('course section forklift'),
        title: 'On bir kural',
        order: 0,
        contentItems: [item],
      },
    ],
    compiledVideos: [],
  }
  // The result isn't returned but left in the course itself, so this has to come before the
  // derived fields are computed from it.
  expandCompiledVideos(course, ({ videoRef }) => resolveVideoDurationSec(videoRef))
  samples.add('lms-course', provider, { ...course, ...derivedFields(course), creationDate })
}

export default defineArea({ seeds: { compiledVideos: { after: ['courses'], fill: addCourse } } })
