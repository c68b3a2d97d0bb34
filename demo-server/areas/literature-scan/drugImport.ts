/*
 * Turns an uploaded drug sheet into drug records in two requests. The first reads the sheet cell
 * by cell, answers with the readable rows and the faults, and creates no drug. The second takes
 * rows back from the request body, merges those about the same product and creates the drugs.
 * Nothing is remembered between the two, so the `Row` shape is the contract that links them.
 * Problems with a cell travel as a `Fault`, which carries a Turkish and an English message.
 */
import type { Drug, DrugForm } from '../../../src/features/literature-scan/drug/drug.ts'
import { isEmptyCell, type CellValue } from '../../../src/framework/imports/workbook/cells.ts'
import { areas, defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { Store } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import type { Item } from '../../seed/table.ts'
import { cellError, type Column, Fault, readDate, readMapped, uploadedSheet } from '../general/imports.ts'
import { atcTreeOf } from './atc.ts'

/**
 * A sheet row split in two: what holds for the product, and what holds for one package of it.
 * `drugsOf` relies on this split when it gathers forms.
 */
interface Row {
  drug: Drug
  drugForm: DrugForm
}

const companyClass = 'com.halvestor.tulan.model.company.PharmaCompany'
const plain = (value: unknown) => String(value).trim().toLocaleLowerCase('tr')

/** Makes of a cell what its field holds, or throws a `Fault`. */
function readerFor(records: Records, store: Store) {
  // The companies and routes are fetched once for each upload and then searched for every cell.
  const ownerId = records.user.ownerIds[0]!
  const companies = records.all('company').filter(({ _class }) => _class === companyClass)
  const routesIn = (language: string) =>
    (areas.reference('drug-administration-routes') as (asked: object) => (Item & { _class: string })[])({
      records,
      language,
      rest: [],
      query: {},
    })
  // Both languages are searched, so “Göz”, “Eye” and the id “GOZ” are all understood, whatever
  // language the user has. The Turkish items come first and win when an id matches in both.
  const routes = [...routesIn('tr'), ...routesIn('en')]

  function company(value: CellValue): Reference {
    const found = companies.find(({ name }) => plain(name) === plain(value))
    if (found) return { _id: found._id, type: 'PHARMACOMPANY', name: String(found.name) }
    throw new Fault([`“${value}” adında bir firmanız yok.`, `You have no company named “${value}”.`])
  }
  function atc(value: CellValue): Reference {
    // A code typed as “n02be01” is looked up as “N02BE01”. It must lead to a compound; a code for
    // which the tree has none is refused.
    const code = String(value).trim().toUpperCase()
    const compound = atcTreeOf(store, ownerId, code)?.Compound
    if (compound) return { _id: code, name: compound.name, type: 'ATC_CODE' }
    throw new Fault([`“${value}” bir ATC kodu değil.`, `“${value}” is no ATC code.`])
  }
  function route(value: CellValue): Item {
    const found = routes.find(({ _id, name }) => [_id, name].some((one) => plain(one) === plain(value)))
    if (found) return found
    throw new Fault([`“${value}” adında bir uygulama yolu yok.`, `There is no route named “${value}”.`])
  }
  function answer(value: CellValue): boolean {
    const text = plain(value)
    if (['evet', 'var', 'yes', 'true', '1'].includes(text)) return true
    if (['hayır', 'yok', 'no', 'false', '0'].includes(text)) return false
    throw new Fault([`“${value}” yerine Evet veya Hayır yazın.`, `Write Yes or No in place of “${value}”.`])
  }

  // The field name picks the reader, and its ending stands for a whole group: `primaryAtc` goes to
  // `atc`, `secondDrugFormRoute` to `route`, `marketingDate` to `readDate`. A new field with such
  // an ending is read the same way without further work here.
  return (value: CellValue, column: Column): unknown => {
    const { fieldName } = column
    if (fieldName === 'company') return company(value)
    if (fieldName === 'drugType') return readMapped(value, column)
    if (fieldName.endsWith('Atc')) return atc(value)
    if (fieldName.endsWith('Route')) return route(value)
    if (fieldName.endsWith('Present')) return answer(value)
    if (fieldName.endsWith('Date')) return readDate(value, column)
    // Only the amount may stay a number. A barcode that the sheet holds as a number becomes text.
    return fieldName === 'drugFormAmount' && typeof value === 'number' ? value : String(value).trim()
  }
}

/** Leaves out what the row doesn't say. */
const known = <Fields extends object>(fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields

function rowOf(cells: Record<string, unknown>): Row {
  // The order matters: the first code is the drug's own, while all codes that are present
  // contribute a substance.
  const codes = [cells.primaryAtc, cells.secondaryAtc, cells.tertiaryAtc] as (Reference | undefined)[]
  const substances = codes.flatMap((code) =>
    code ? [{ name: code.name, fromAtcCodes: true, atcCode: code._id }] : [],
  )
  // A typed ingredient counts only when there is no primary code, and then it also replaces the
  // substances of the other codes.
  const typed = cells.ingredient as string | undefined
  const drug = known({
    name: cells.name,
    companyRef: cells.company,
    atcCodePresent: !!codes[0],
    atcCodeRef: codes[0],
    ingredients: typed && !codes[0] ? [{ name: typed, fromAtcCodes: false, atcCode: '' }] : substances,
    keywords: cells.drugKeywords,
    drugType: cells.drugType,
  })
  const drugForm = known({
    drugRelationRef: { _id: cells.barcode, name: cells.formName },
    amount: cells.drugFormAmount,
    unit: cells.drugFormUnit,
    routes: [cells.firstDrugFormRoute, cells.secondDrugFormRoute, cells.thirdDrugFormRoute].filter(Boolean),
    localLicensePresent: cells.drugLocalLicensePresent,
    globalLicensePresent: cells.drugGlobalLicensePresent,
    countryLicenseDate: cells.countryLicenseDate,
    globalLicenseDate: cells.globalLicenseDate,
    licenseCycleDate: cells.licenseCycleDate,
    licenseRenewalDate: cells.licenseRenewalDate,
    marketingDate: cells.marketingDate,
    affectMechanisms: cells.affectMechanisms,
    approvedIndications: cells.approvedIndications,
    pharmaseuticFormulations: cells.pharmaseuticFormulations,
    targetPopulationDescription: cells.targetPopulationDescription,
  })
  return { drug, drugForm } as Row
}

/** Rows about the same product make one drug with several forms. */
function drugsOf(rows: Row[]): Drug[] {
  const drugs = new Map<string, Drug>()
  for (const { drug, drugForm } of rows) {
    // The spelling's case doesn't separate products, the company does: “Fervanol” and “FERVANOL”
    // of one company share a key. JSON keeps the two parts from running into each other.
    const key = JSON.stringify([plain(drug.name), drug.companyRef?._id])
    // The first row of a product decides its shared fields; later rows add only their form.
    const one = drugs.get(key) ?? { ...drug, drugForms: [] }
    drugs.set(key, { ...one, drugForms: [...one.drugForms!, drugForm] })
  }
  return [...drugs.values()]
}

export default defineArea({
  routes(app, { store }) {
    app.post('/tulan/pharma/drug/drug-import-populate', async (c) => {
      const { records } = c.var
      records.demand('DRUG_CREATE')
      const { conf, rows, sheetName } = await uploadedSheet(c, 'drugs')
      const read = readerFor(records, store)
      const objects: Row[] = []
      const errors: object[] = []
      // The configured end is itself part of the data, hence the added one: an index of 10 gives
      // `slice(0, 11)`. A negative end means up to the last row.
      const end = conf.dataEndIndex < 0 ? rows.length : conf.dataEndIndex + 1
      for (const [index, cells] of rows.slice(0, end).entries()) {
        // Rows before the start are skipped here and not cut off, so that `index` remains the
        // position in the sheet, which the error messages need.
        if (index < conf.dataStartIndex || cells.every(isEmptyCell)) continue
        const values: Record<string, unknown> = {}
        const before = errors.length
        for (const column of conf.fields) {
          // An empty cell is a fault only where `disabled` is undefined. A column with any other
          // value there, even false, may stay empty, and its field is then missing from `values`.
          const value = cells[column.index]
          try {
            if (!isEmptyCell(value)) values[column.fieldName] = read(value, column)
            else if (column.disabled === undefined)
              throw new Fault([`${column.name} boş bırakılamaz.`, `${column.name} can't be empty.`])
          } catch (fault) {
            // Only faults in the sheet are collected. Any other error ends the request.
            if (!(fault instanceof Fault)) throw fault
            errors.push({ ...cellError(records, fault, index, column.index), sheetName })
          }
        }
        // The loop goes on after a fault, so all bad cells of a row are reported together, and one
        // is enough to keep the row out of `objects`.
        if (errors.length === before) objects.push(rowOf(values))
      }
      return c.json({ objects, errors })
    })

    app.post('/tulan/pharma/drug/drug-import-complete', async (c) => {
      const { records } = c.var
      const rows = await c.req.json<Row[]>()
      // The body can be valid JSON and still be no list, which `drugsOf` couldn't go through.
      if (!Array.isArray(rows)) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(
        records.together(() => drugsOf(rows).map((drug) => records.create('pharma/drug', { ...drug }))),
      )
    })
  },
})
