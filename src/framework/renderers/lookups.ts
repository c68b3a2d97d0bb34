import { shallowReactive } from 'vue'
import { createIdMapFromEntityArray } from '@/core/records/references'
import { referenceService } from '@/core/records/referenceService'
import type { Country, ReferenceItem } from '@/core/records/types'

interface NaceCode extends ReferenceItem {
  warningClassification?: string
}
interface HelpVideo extends ReferenceItem {
  path: string
}
type ById<Item> = Readonly<Record<string, Item>>

/** What cells look up while they are drawn, by `_id`. Empty until it has arrived; views follow. */
export const lookups = shallowReactive({
  videos: {} as ById<HelpVideo>,
  naceCodes: {} as ById<NaceCode>,
  subdivisions: {} as ById<ReferenceItem>,
  activityPermissionsMap: {} as ById<ReferenceItem>,
  countries: {} as ById<Country>,
  documentCategories: {} as ById<ReferenceItem>,
})

const lists = {
  videos: () => referenceService.getList('videos/applicable'),
  naceCodes: referenceService.getNaceCodesAsList,
  subdivisions: referenceService.getSubDivisions,
  activityPermissionsMap: () => referenceService.getList('activity-permission-codes'),
  countries: referenceService.getCountries,
  documentCategories: referenceService.getResourceCategories,
}

/** Starts to read all of them, once somebody is signed in; one that can't be read stays empty. */
export function loadLookups(): void {
  for (const [name, read] of Object.entries(lists))
    read().then(
      (items) => Object.assign(lookups, { [name]: createIdMapFromEntityArray(items) }),
      () => {},
    )
}
