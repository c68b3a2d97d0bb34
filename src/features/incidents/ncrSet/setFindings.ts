import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { post, send } from '@/core/records/requests'
import type { DeleteResult, EntityQuery, TulanRecord } from '@/core/records/types'
import { newRecordId } from '@/core/recordId'
import { viewer } from '@/core/session/viewer'
import {
  addStemming,
  preventiveTypes,
  queryPreventives,
  removeStemming,
  stemmingOfType,
  uniqueRefs,
} from '@/features/risk'
import type { PendingValues } from '@/framework/router/stateDef'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { type Ncr, ncrReference, normalizeNcr } from '../ncr/ncr'
import { answersAnother, type NcrSet } from './ncrSet'

const address = 'non-conformity'

const queryNcrs = async (query: EntityQuery): Promise<Ncr[]> =>
  (await entityService.queryList<Ncr>(address, query)).map(normalizeNcr)

/** In the order of the ids. */
export async function readNcrs(ids: string[]): Promise<Ncr[]> {
  // Without an id the query would find every finding.
  const found = ids.length ? await queryNcrs({ ids }) : []
  return ids.flatMap((id) => found.find(({ _id }) => _id === id) ?? [])
}

/** Those that something is still to be done about: others wait for approval, or were refused. */
export async function readOpenNcrs(companyId: string): Promise<Ncr[]> {
  const ncrs = await queryNcrs({ excludedTaskStates: ['Completed'], companyIds: [companyId] })
  return ncrs.filter(({ state }) => state !== 'AwaitingApproval' && state !== 'Refused')
}

/** A finding that was pulled in doesn't name the set, and the set lacks one whose own save failed. */
export async function readFindings({ _id, ncrRefs = [] }: NcrSet): Promise<Ncr[]> {
  if (!_id) return []
  const entered = await queryNcrs({ stemmingEntityRefIds: [_id] })
  const listed = ncrRefs.map((reference) => reference._id)
  const pulledIn = await readNcrs(listed.filter((id) => !entered.some((ncr) => ncr._id === id)))
  const position = (ncr: Ncr) => listed.indexOf(ncr._id!) + 1 || listed.length + 1
  return [...entered, ...pulledIn].toSorted((one, other) => position(one) - position(other))
}

/** Not everybody who may open a set may. */
export const maySeeFindings = (): boolean => !!viewer()?.hasPermission('NCR_LIST')

export const nonConformities = async ({ record }: PendingValues): Promise<Ncr[]> =>
  maySeeFindings() ? readFindings(await record) : []

export async function addEntityHistoryToNcrs(ncrs: readonly Ncr[], set: NcrSet): Promise<void> {
  if (!viewer()?.isModuleEnabled('ENTITY_HISTORY')) return
  const entries = ncrs.map((ncr) => ({
    _id: newRecordId(),
    _class: 'com.halvestor.tulan.model.history.RelatedRecordChangeHistory',
    fromValue: null,
    toValue: null,
    entityRef: ncrReference(ncr),
    relatedRecordRef: createReference(set),
    note: '',
    activityDescription: t('NCR_SET.ADDED'),
    ownerId: ncr.ownerId,
    _offlineEnabled: true,
  }))
  await Promise.all(entries.map((data) => post('entity-history', { data })))
}

export const stemsFrom = ({ stemmingEntityRefs }: Ncr, set: NcrSet): boolean =>
  !!stemmingEntityRefs?.some(({ _id }) => _id === set._id)

/** Puts the set among a finding's origins, or takes it out. The finding is read first: its row may be out of date. */
async function setOrigin(row: Ncr, set: NcrSet, isOrigin: boolean): Promise<void> {
  const ncr = normalizeNcr({ ...(await entityService.queryById<Ncr>(address, row._id)) })
  if (stemsFrom(ncr, set) === isOrigin) return
  if (isOrigin) addStemming(ncr, createReference(set))
  else removeStemming(ncr, set._id)
  await entityService.update(address, { ...ncr, _offlineEnabled: true })
}

export const releaseNcr = (ncr: Ncr, set: NcrSet): Promise<void> => setOrigin(ncr, set, false)

const readSet = (id?: string) => entityService.queryById<NcrSet>('non-conformity-set', id)

/** A step of a deletion is no save that the user should hear of. */
const storeRefs = (set: NcrSet, ncrRefs: NcrSet['ncrRefs']) =>
  send({
    method: 'PUT',
    root: 'tulan',
    segments: ['non-conformity-set'],
    data: { ...set, ncrRefs },
    headers: { 'Skip-Success-Message': 'true' },
  })

/** Others may have gone on with the set while the user was asked for a reason. */
async function putBack({ _id, ncrRefs }: NcrSet): Promise<void> {
  const newest = await readSet(_id)
  await storeRefs(newest, uniqueRefs(ncrRefs, newest.ncrRefs))
}

/**
 * Deletes a set, but none of its findings. The server would delete them too, so they are taken out before, and
 * put back if the set stays. They stay out while somebody else has to approve the deletion.
 */
export async function deleteWithoutFindings(set: NcrSet): Promise<DeleteResult | false> {
  const stored = await readSet(set._id)
  const entered = (await readFindings(stored)).filter((ncr) => stemsFrom(ncr, set))
  await storeRefs(stored, [])
  let isLeaving: boolean | undefined = false
  try {
    for (const ncr of entered) await releaseNcr(ncr, set)
    const result = await entityService.deleteEntity('non-conformity-set', set, { confirmation: '' })
    isLeaving = result && (result.removed || result.isRequested)
    return result
  } finally {
    if (!isLeaving) {
      await putBack(stored).catch((failure: unknown) => {
        myalert('pop-warning', t('NCR_SET.FINDINGS_TAKEN_OUT'))
        throw failure
      })
      for (const ncr of entered) await setOrigin(ncr, set, true)
    }
  }
}

async function actionsOf(ncr: Ncr): Promise<TulanRecord[]> {
  const user = viewer()
  if (!user?.isModuleEnabled('PREVENTIVE') || !user.hasPermission('PREVENTIVE_LIST')) return []
  const answering = await queryPreventives([ncr._id!])
  const ids = stemmingOfType(ncr, preventiveTypes)
    .map(({ _id }) => _id)
    .filter((id) => !answering.some(({ _id }) => _id === id))
  return [...answering, ...(ids.length ? await entityService.queryList('preventive', { ids }) : [])]
}

const naming = (key: string, actions: readonly TulanRecord[]): string =>
  actions.length ? t(key, { names: actions.map(({ name }) => name).join(', ') }) : ''

/** Deletes a finding and the actions that answer nothing else, after one question. True when it is gone. */
export async function deleteWithActions(ncr: Ncr): Promise<boolean> {
  const actions = await actionsOf(ncr)
  const staying = actions.filter((action) => answersAnother(action, ncr))
  const going = actions.filter((action) => !staying.includes(action))
  const confirmation = [
    t('SERVICE_MESSAGES.deleteNonConformity.confirmation'),
    naming('NCR_SET.ACTIONS_GO_TOO', going),
    naming('NCR_SET.ACTIONS_STAY', staying),
  ]
    .filter(Boolean)
    .join(' ')
  const result = await entityService.deleteEntity(address, ncr, { confirmation })
  if (!result || !result.removed) return false

  const left: TulanRecord[] = []
  for (const action of going) {
    const answer = await entityService.deleteById('preventive', action._id, { bypassApproval: true })
    if (!answer || !answer.removed) left.push(action)
  }
  if (left.length) myalert('pop-warning', naming('NCR_SET.ACTIONS_NOT_DELETED', left))
  return true
}
