import { get } from '@/core/records/requests'
import { storeChanges } from '@/framework/records/lifeCycle/newest'
import type { AtcNode, AtcTree, Drug } from './drug'

export const describeAtc = (code: string): Promise<AtcTree> =>
  get<AtcTree>('pharma/atc/describe', { params: { code } })

/** For all drugs with the code. */
export const updateAtc = (node: AtcNode, changed: AtcNode): Promise<AtcNode> =>
  storeChanges('pharma/atc', node, changed)

/** Adds to the drug what follows from a code that was chosen for it. */
export function takeFromAtc(drug: Drug, code: { _id: string; name?: string }, tree: AtcTree): void {
  const name = tree.Compound?.name ?? code.name
  if (name) drug.ingredients = [...(drug.ingredients ?? []), { name, fromAtcCodes: true, atcCode: code._id }]
  // The user may have chosen another code since.
  const group = drug.atcCodeRef?._id === code._id && tree.Therapeutic
  if (group && group._id) drug.therapeuticClass = `${group._id} : ${group.name}`
}
