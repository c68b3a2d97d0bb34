import { shallowReactive } from 'vue'
import { createIdMapFromEntityArray } from '@/core/records/references'
import { referenceService } from '@/core/records/referenceService'
import type { Country, ReferenceItem } from '@/core/records/types'
import { emptyCell } from './markup'
import type { Cell, RenderType } from './rendererKind'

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
  diagnoses: {} as ById<ReferenceItem>,
  documentCategories: {} as ById<ReferenceItem>,
  examinationTests: {} as ById<ReferenceItem>,
  expenditureCategories: {} as ById<ReferenceItem>,
  immunizations: {} as ById<ReferenceItem>,
  machineryTypes: {} as ById<ReferenceItem>,
  naicsCodes: {} as ById<ReferenceItem>,
  occupationCodes: {} as ById<ReferenceItem>,
  vaccines: {} as ById<ReferenceItem>,
})
type ListName = keyof typeof lookups
type Entry = Partial<ReferenceItem> | null | undefined

const readers: Record<ListName, () => Promise<ReferenceItem[]>> = {
  videos: () => referenceService.getList('videos/applicable'),
  naceCodes: referenceService.getNaceCodesAsList,
  subdivisions: referenceService.getSubDivisions,
  activityPermissionsMap: () => referenceService.getList('activity-permission-codes'),
  countries: referenceService.getCountries,
  diagnoses: referenceService.getMedicalDiagnosis,
  documentCategories: referenceService.getResourceCategories,
  examinationTests: async () => {
    const tests = await referenceService.getAllLoincs<(ReferenceItem & { aliasName?: string })[]>()
    return tests.map((test) => ({ ...test, name: test.aliasName || test.name }))
  },
  expenditureCategories: referenceService.getExpenditureCategories,
  immunizations: referenceService.getImmunizations,
  machineryTypes: () => referenceService.getList('machinery-types'),
  naicsCodes: referenceService.getNaicsCodes,
  occupationCodes: referenceService.getOccupationCodes,
  vaccines: referenceService.getVaccines,
}

/** Those that many pages show; each other one comes to them when the first of its names is shown. */
const wanted = new Set<ListName>([
  'videos',
  'naceCodes',
  'subdivisions',
  'activityPermissionsMap',
  'countries',
  'documentCategories',
])

/** One that can't be read stays empty. */
const load = (name: ListName) =>
  readers[name]().then(
    (items) => Object.assign(lookups, { [name]: createIdMapFromEntityArray(items) }),
    () => {},
  )

/** Starts to read the wanted ones, once somebody is signed in. */
export function loadLookups(): void {
  for (const name of wanted) void load(name)
}

/** In the reader's language; a record keeps the name that whoever chose the entry saw. */
export function nameIn(list: ListName, entry: Entry): string | undefined {
  if (!entry?._id) return entry?.name
  if (!wanted.has(list)) {
    wanted.add(list)
    void load(list)
  }
  return lookups[list][entry._id]?.name ?? entry.name
}

/** Cells with the names of a list's entries. */
export const entryOf =
  (list: ListName) =>
  (entry: Entry, type: RenderType): Cell =>
    nameIn(list, entry) || emptyCell(type)
