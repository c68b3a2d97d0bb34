/*
 * Checks, one kind of audience per row, whether isAudienceIncomplete still finds something to
 * choose.
 */
import { expect, test } from 'vitest'
import { isAudienceIncomplete } from './readiness'

const ref = { _id: 'a', type: 'X', name: 'A' }

// A kind that needs a choice appears without one and is incomplete, while the kind for everybody
// needs none. One class name is written in full to show that just its last part counts.
test.each([
  ['nothing', undefined, true],
  ['no kind', {}, true],
  ['everybody', { _class: '.CompanyScaleRequiredRequirementStrategy' }, false],
  [
    'a standard group without its id',
    { _class: '.EmployeeGroupBasedRequirementStrategy', stdGroupSpecRef: {} },
    true,
  ],
  ['a standard group', { _class: '.EmployeeGroupBasedRequirementStrategy', stdGroupSpecRef: ref }, false],
  ['no groups yet', { _class: '.CustomEmployeeGroupBasedRequirementStrategy', dynamicGroupRefs: [] }, true],
  [
    'groups, with the class in full',
    {
      _class: 'com.halvestor.tulan.model.CustomEmployeeGroupBasedRequirementStrategy',
      dynamicGroupRefs: [ref],
    },
    false,
  ],
  ['no containers yet', { _class: '.CompanyContainerBasedRequirementStrategy' }, true],
])('the audience is incomplete: %s', (_case, strategy, wanted) => {
  // The cast lets rows through that lack fields the parameter type asks for.
  expect(isAudienceIncomplete(strategy as never)).toBe(wanted)
})
