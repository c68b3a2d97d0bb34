/*
 * Seeds events of employees who have watched the first sample video to its end, as part of the
 * training 'TDK'. It runs after the training seeds, whose specs and videos it looks up. At most
 * four Turkish sites with four employees each take part, which makes up to 16 events.
 */
import { defineArea } from '../../areas.ts'
import { at, minute } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'

export default defineArea({
  seeds: {
    watchedVideos: {
      after: ['training'],
      fill({ samples, sites }) {
        const spec = samples.all('custom-training-spec').find(({ _id }) => _id === 'TDK')!
        const video = samples.all('video-resource')[0]!
        // The video needs a stored duration, since without one the end dates below would be NaN.
        const length = Number(video.durationInMilliseconds)
        for (const site of sites.filter(({ language }) => language === 'tr').slice(0, 4))
          // The first one has the self-service account, and everything still before them.
          for (const employee of site.employees.slice(1, 5)) {
            const startDate = at(site.chance.number(2, 60), site.chance.number(8, 17))
            // The end lies the full length of the video after the start, plus some drawn minutes
            // as for pauses.
            const endDate = startDate + length + site.chance.number(0, 4) * minute
            samples.add('video-event', site, {
              _class: 'com.halvestor.tulan.model.resource.video.OfflineTrainingVideoEvent',
              startDate,
              endDate,
              completed: true,
              videoRef: refTo('video-resource', video),
              relatedSpecRef: refTo('custom-training-spec', spec),
              createdByRef: refTo('employee', employee),
              creationDate: endDate,
            })
          }
      },
    },
  },
})
