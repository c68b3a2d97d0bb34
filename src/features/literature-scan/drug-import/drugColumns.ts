/*
 * Builds the column definitions for the Excel import of drugs from a compact table. Each row
 * becomes one field with its usual column letter and a translation key made from the field name.
 */
import type { ExcelImportField } from '@/framework/importScreen'

/** Field, its usual column, and whether a sheet may lack it; one marked "rare" usually does. */
const rows = [
  ['name', 'A'],
  ['primaryAtc', 'C', 'optional'],
  ['secondaryAtc', 'D', 'rare'],
  ['tertiaryAtc', 'E', 'rare'],
  ['company', 'AC'],
  ['drugKeywords', 'F', 'optional'],
  ['drugType', 'G'],
  ['formName', 'B'],
  ['barcode', 'H'],
  ['drugFormAmount', 'I'],
  ['drugFormUnit', 'J'],
  ['firstDrugFormRoute', 'K'],
  ['secondDrugFormRoute', 'L', 'rare'],
  ['thirdDrugFormRoute', 'M', 'rare'],
  ['drugLocalLicensePresent', 'N', 'optional'],
  ['drugGlobalLicensePresent', 'O', 'optional'],
  ['countryLicenseDate', 'Q', 'optional'],
  ['globalLicenseDate', 'R', 'rare'],
  ['licenseCycleDate', 'S', 'rare'],
  ['licenseRenewalDate', 'T', 'rare'],
  ['marketingDate', 'T', 'rare'],
  ['affectMechanisms', 'U', 'rare'],
  ['approvedIndications', 'V', 'rare'],
  ['pharmaseuticFormulations', 'W', 'rare'],
  ['targetPopulationDescription', 'X', 'rare'],
  ['ingredient', 'Z', 'rare'],
] as const

/**
 * The third entry decides `disabled`: "rare" gives true, "optional" gives false, and a row without
 * one, such as `barcode`, has no `disabled` key at all. Only `drugType` also gets value mappings,
 * which pair GENERIC with "Jenerik" and ORIGINAL with "Orijinal", and a filter name.
 */
export const drugColumns: readonly ExcelImportField[] = rows.map(([fieldName, usualIndex, presence]) => ({
  fieldName,
  usualIndex,
  name: `drug-import.COLUMNS.${fieldName}`,
  ...(presence && { disabled: presence === 'rare' }),
  ...(fieldName === 'drugType' && {
    valueMappings: { GENERIC: 'Jenerik', ORIGINAL: 'Orijinal' },
    filterName: 'drugType',
  }),
}))
