import { type Read, useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { get } from '@/core/records/requests'
import { viewer } from '@/core/session/viewer'
import { canCreateRecord, openRecordDialog } from '@/framework/fields/picker/recordForms'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { t } from '@/ui/translate'
import { type Preventive, preventiveClass, type PreventiveFormOptions } from './preventive'

/** The actions that were made from any of these records. */
export const queryPreventives = async (stemmingEntityRefIds: string[]): Promise<Preventive[]> =>
  // Without an id the query would find every action.
  stemmingEntityRefIds.length ? entityService.queryList('preventive', { stemmingEntityRefIds }) : []

/**
 * Reads the actions of a record, once it has an id.
 *
 * @example const actions = usePreventivesOf(() => !screen.isNew && record._id)
 */
export const usePreventivesOf = (id: () => string | false | undefined): Read<Preventive[]> =>
  useRead(
    () => !!viewer()?.isModuleEnabled('PREVENTIVE') && id(),
    (stemmer) => queryPreventives([stemmer]),
  )

export const canPlanPreventive = (): boolean =>
  !!viewer()?.isModuleEnabled('PREVENTIVE') && canCreateRecord(preventiveClass)

/**
 * Opens the form of a new action in a dialog; resolves with the saved action, or with nothing.
 *
 * @example
 * const action = await planPreventive({ companyRef, stemmingEntityRefs: [causeRef] }, { hideRootCause: true })
 */
export const planPreventive = (
  defaults: Preventive,
  options: PreventiveFormOptions = {},
  isLeft?: () => boolean,
): Promise<Preventive | undefined> =>
  openRecordDialog(preventiveClass, defaults, {
    title: t('PREVENTIVE.NEW_TITLE'),
    // The record of the new-action page would start as Open; here the server decides.
    props: { ...options, preventive: copyOf(defaults) },
    isLeft,
  })

/** Deletes an action after the usual question; true only when it is gone. */
export async function removePreventive(action: Preventive): Promise<boolean> {
  const result = await entityService.deleteEntity('preventive', action)
  return !!result && !!result.removed
}

/** Completes an action without its form, as when its origin is completed. Rejects when that fails. */
export async function completePreventive(id: string): Promise<void> {
  await get(['preventive', id, 'complete'], { cacheable: false })
}
