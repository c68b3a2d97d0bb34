/*
 * Tells a walk over the app's pages how to open the ones listed here, under the employee account.
 * Some pages need no more than the account, and some take fixed parameters. The course and the
 * quiz work theirs out from the demo store, after putting in the records those pages show.
 */
import { addSampleDocument } from '../../demo-server/areas/documents/resources.ts'
import { companyRef, sampleCompanies } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { defineWalkHints } from '../walk/hints.ts'

const self = { accounts: ['employee'] }

export default defineWalkHints({
  'home.velshare': self,
  'company.new-submission': self,
  'velshare-employee-detail': self,
  'velshare-submission-list': { ...self, params: { listScope: 'preventive' } },
  'velshare-preventive-list': self,
  'velshare-notifications': self,
  'velshare-remote-training': self,
  'velshare-lms-course': {
    ...self,
    params: async ({ store }) => {
      const { ownerId } = store.get('custom-training-spec', 'TDK')!
      const _class = 'com.halvestor.tulan.model.lms.spec.LmsCourse'
      // The course takes its ownerId from the 'TDK' specification, so that record must be in the
      // store first.
      const course = store.put('lms-course', { _id: 'c'.repeat(24), _class, ownerId, name: 'Elle taşıma' })
      return { lmsCourseId: course._id }
    },
  },
  'velshare-quiz': {
    ...self,
    async params({ store }) {
      const file = { mimeType: 'image/png', data: samplePhoto(1) }
      const picture = { name: 'Soru.png', category: 'RC10', age: 1, file }
      // Each question gets the same picture, with itself as the owner, before the quiz is opened.
      for (const owner of store.all('question'))
        addSampleDocument(store, { ...picture, owner, companyRef: companyRef(sampleCompanies[0]!) })
      return { quizInfo: store.get('custom-training-spec', 'TDK')!.quizInfo }
    },
  },
  'velshare-watch-training-videos': { ...self, params: { trainingSpecId: 'TDK' } },
})
