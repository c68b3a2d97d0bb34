import { shallowRef } from 'vue'
import type { EntityDetail } from '@/framework/records/entityDetail'
import type { RootCauseOwner } from './rootCause'

/** What the analysis needs of its owner's screen. */
export type OwnerScreen = Pick<EntityDetail, 'beingEdited' | 'edit'> & { readonly record: RootCauseOwner }

/** The owner whose analysis is to be brought into view as soon as it is on the page. */
export const wantedOwnerId = shallowRef<string>()

export const goToRootCause = (ownerId: string | undefined): void => void (wantedOwnerId.value = ownerId)

/**
 * Opens the owner for editing and scrolls to its analysis.
 *
 * @example const step = { name: 'ROOT_CAUSE.ACTIONS.CREATE', click: () => scrollToRootCause(screen) }
 */
export async function scrollToRootCause(screen: OwnerScreen): Promise<void> {
  if (!screen.beingEdited) await screen.edit()
  goToRootCause(screen.record._id)
}

/**
 * The same, with an analysis required and started; cancelling the edit takes both back.
 *
 * @example const step = { name: 'ROOT_CAUSE.ACTIONS.CREATE', click: () => createRootCause(screen) }
 */
export async function createRootCause(screen: OwnerScreen): Promise<void> {
  await scrollToRootCause(screen)
  screen.record.rootCauseIsRequired = true
  screen.record.rootCauseAnalysisRef ??= {}
}
