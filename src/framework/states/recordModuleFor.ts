/*
 * Derives from a module's definition and state names the address, titles and states of its
 * records, with a missing right to create them given as undefined instead of null.
 */
import type { EnrichedModule } from '../modules/definition'
import { recordAddress } from '../modules/names'
import type { RecordModule } from '../records/recordModules'
import type { StateNames } from './moduleStates'

export const recordModuleFor = ({ primaryEntity, ui }: EnrichedModule, names: StateNames): RecordModule => ({
  address: recordAddress(primaryEntity),
  listTitle: ui.translations.multipleName,
  newTitle: ui.translations.new,
  createRight: primaryEntity.authorizationRights.createRightId ?? undefined,
  states: { record: names.edit, new: names.new, list: names.list, companyList: names.companyList },
})
