/*
 * Seeds two training specs, links them to jobs of the first site and records who has watched a
 * video. Videos, the quiz and the jobs must exist beforehand, which is why the seed names others
 * in `after`. The specs come before the job loop because the jobs store references to them.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'

const path = 'subcontractor-job-training-spec'

/** What the firms' people have to know before they start on a job. */
export default defineArea({
  seeds: {
    jobTrainingSpecs: {
      after: ['subcontractors', 'training', 'heightQuiz'],
      fill({ samples, sites, store }) {
        // Takes the first two videos in the order they were seeded, so reordering them changes
        // what both specs ask for.
        const [steps, harness] = samples.all('video-resource').map((video) => refTo('video-resource', video))
        // Found by its exact name; renaming the quiz breaks this seed.
        const quiz = samples.all('quiz-spec').find(({ name }) => name === 'Yüksekte çalışma sınavı')!
        const entry = samples.add(path, sites[0], {
          name: 'Saha girişi',
          relatedVideoResources: [steps],
          creationDate: at(320),
        })
        const height = samples.add(path, sites[0], {
          name: 'Yüksekte çalışmaya başlamadan önce',
          relatedVideoResources: [steps, harness],
          quizRequired: true,
          quizInfo: {
            quizSpecRef: {
              ...refTo('quiz-spec', quiz),
              numberOfQuestion: String((quiz.questionRefs as unknown[]).length),
            },
            numberOfQuestion: 3,
            requiredScore: 60,
          },
          creationDate: at(300),
        })
        // The job's name decides: one with "platform" in it gets the height training with its
        // quiz, one that matches none of the three words gets the entry training.
        const specOf = ({ name }: StoredRecord) =>
          /iskele|çatı|platform/i.test(String(name)) ? height : entry
        // Jobs of other owners are left as they are, and the job excluded by name keeps no spec,
        // so no training is asked for there.
        for (const job of store.all('subcontractor-job'))
          // At this one's gate somebody gets in.
          if (job.ownerId === sites[0].ownerId && job.name !== 'Üretim Holü A çatı takviyesi')
            store.put('subcontractor-job', { ...job, trainingSpecRef: refTo(path, specOf(job)) })

        // On this one all but one have watched it.
        const { relatedEmployeeRefs } = store
          .all('subcontractor-job')
          .find(({ name }) => name === 'Boyahane kabin temizliği')!
        // `slice(1)` leaves out the first of the four people on this job, so three events are
        // written, each for the first video.
        for (const createdByRef of (relatedEmployeeRefs as Reference[]).slice(1))
          samples.add('video-event', sites[0], {
            completed: true,
            videoRef: steps,
            createdByRef,
            creationDate: at(21),
          })
      },
    },
  },
})
