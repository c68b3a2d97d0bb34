/*
 * Supplies what the walk can't work out for states that mostly just pass their visitor on: the
 * target as parameters, and with `leadsTo` the state expected in the end.
 */
import { defineWalkHints } from './hints.ts'

/**
 * `more` lands inside `params`, so `leadsTo` has to be set beside the spread.
 */
const goingOnTo = (state: string, more = {}) => ({ params: { state, stateParams: '{}', ...more } })

export default defineWalkHints({
  'home.null': { leadsTo: 'home.dashboard', accounts: ['admin'] },
  'qr-code': { leadsTo: 'zone', params: async ({ first }) => ({ qrCode: (await first('zone'))?._id }) },
  // The only tenant is chosen without a question.
  'redirect.managing-entity': {
    ...goingOnTo('managing-entity.new-company-wizard-hse', { redirectPath: null }),
    leadsTo: 'managing-entity.new-company-wizard-hse',
  },
  'redirect.import': goingOnTo('home', { redirectEntityPath: 'machinery' }),
  'redirect.company': goingOnTo('company.main'),
  'redirect.machinery': goingOnTo('home'),
  'redirect.subcontractor': goingOnTo('home'),
  'redirect.employee': goingOnTo('home'),
  'redirect.drug': goingOnTo('home'),
})
