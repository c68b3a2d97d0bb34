import { fillIn } from '@/core/records/fillIn'
import type { ReferenceItem } from '@/core/records/types'
import { fold } from '@/ui/fold'
import type { AdministrationRoute, Drug, DrugForm } from './drug'

/** An entry of the drug reference list, which a new drug can be filled in from. */
export interface ReferenceDrug extends ReferenceItem {
  atcCodeRef?: Drug['atcCodeRef']
}

/** What packages say about the way a drug is given. The first row that fits counts. */
const routes: [words: RegExp, id: string, name: string][] = [
  [/merhem|krem|poma[dt]/, 'TRANSDER', 'Transdermal'],
  [/vajin/, 'INTRAVAJ', 'İntravajinal'],
  [/igne|ampul/, 'INTRAVEN', 'İntravenal'],
  [/nazal|burun/, 'INTRANAZ', 'İntranazal'],
  // Drugs of other kinds have "anal" within their names.
  [/(?<!\p{L})anal|rektal/u, 'REKTAL', 'Rektal'],
  [/kulak/, 'KULAK', 'Kulak'],
  [/inhal/, 'INHAL', 'İnhalasyon'],
  [/tablet|urup/, 'O', 'Oral'],
]

function routeIn(packageName: string): AdministrationRoute[] {
  const text = fold(packageName)
  const found = routes.find(([words]) => words.test(text))
  return found ? [{ _id: found[1], name: found[2], _class: '.DrugAdministrationRoute' }] : []
}

/** As packages write it: "2,5", "0.125", "1.000" for a thousand. */
const amountOf = (written: string): number =>
  Number(/^[1-9]\d*\.\d{3}$/.test(written) ? written.replace('.', '') : written.replace(',', '.'))

/** "2,5 mg" as 2.5 and "mg". */
function doseIn(packageName: string): Pick<DrugForm, 'amount' | 'unit'> {
  const [, amount, unit] = /(\d+(?:[.,]\d+)?)\s*(mg|ml|g)(?![\p{L}\d])/iu.exec(packageName) ?? []
  return amount && unit ? { amount: amountOf(amount), unit: unit.toLowerCase() } : {}
}

/** The form that a package stands for. */
export const formOf = ({ _id, name, atcCodeRef }: ReferenceDrug): DrugForm => ({
  drugRelationRef: { _id, name, ...(atcCodeRef && { atcCodeRef }) },
  ...doseIn(name),
  routes: routeIn(name),
})

const isUntouched = (form: DrugForm) =>
  Object.values(form).every((value) => !value || (typeof value === 'object' && !Object.keys(value).length))

function namesIn(packaged?: ReferenceDrug): Pick<Drug, 'name' | 'keywords'> {
  const name = packaged?.name.split(' ')[0]
  return { name, keywords: name }
}

/** Fills in the drug from a package, chosen after another one. Its ATC code is still to be looked up. */
export function prefillFrom(packaged: ReferenceDrug, drug: Drug, before?: ReferenceDrug): void {
  fillIn(drug, namesIn(packaged), namesIn(before))
  drug.drugForms = [...(drug.drugForms ?? []).filter((form) => !isUntouched(form)), formOf(packaged)]
}
