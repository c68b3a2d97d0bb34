import { keptAnswers } from './keptAnswers'
import { get } from './requests'

const keep = keptAnswers()

/** The names of the nodes in the tree of organisational units, read once a page. */
export const hierarchyService = {
  getParentNodeNameIdList: <Names = unknown[]>(): Promise<Names> =>
    keep('', () => get('organizational-unit/parent-node-names')),

  getNodeNamesOfParent: <Names = unknown[]>(parent: string): Promise<Names> =>
    keep(parent, () => get(['organizational-unit/node-names-of-parent', parent])),
}
