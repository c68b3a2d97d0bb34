/*
 * Keeps small tables of vaccines, diseases, drugs and prescription codes as text and serves them
 * as the reference lists of this area. A row is split at its bars into an id, a Turkish name, an
 * English name and further columns, which go to the callback of `named` or `itemsOf`. The exported
 * lists are built in Turkish when the module loads, while the references follow the language of
 * the reader. Templates take their drugs from the drug table, so a drug has to be there before a
 * template can name it.
 */
import { defineArea, type ReferenceList } from '../../areas.ts'
import { atcCodeRef } from '../literature-scan/atc.ts'
import { diagnosisRef } from './diagnoses.ts'
import { itemsOf, named } from '../../seed/table.ts'

/**
 * After the two names come the ATC code and the vaccine type in Turkish and English. A new row
 * also needs a row at the same place in `immunizations`, because `vaccineNames` pairs the two
 * tables by index.
 */
const vaccineRows = `
  HBV | Hepatit B aşısı (rekombinant) | Hepatitis B vaccine (recombinant) | J07BC01 | İnaktif | Inactivated
  HAV | Hepatit A aşısı | Hepatitis A vaccine | J07BC02 | İnaktif | Inactivated
  TD | Erişkin tetanos-difteri aşısı | Tetanus and diphtheria vaccine for adults | J07AM51 | Toksoid | Toxoid
  FLU | Mevsimsel grip aşısı | Seasonal influenza vaccine | J07BB02 | İnaktif | Inactivated
  PNEUMO | Pnömokok aşısı | Pneumococcal vaccine | J07AL02 | Konjuge | Conjugate
  MMR | Kızamık-kızamıkçık-kabakulak aşısı | Measles, mumps and rubella vaccine | J07BD52 | Canlı | Live`

/**
 * The type is chosen by language here because it stands in further columns, not in the two name
 * columns. HBV becomes "İnaktif" for `tr` and "Inactivated" for any other language, and its link
 * ends in `hbv`.
 */
const vaccines = named(vaccineRows, (_id, [atcCode, turkishType = '', englishType = ''], language) => ({
  _class: 'com.halvestor.tulan.model.health.vaccination.Vaccine',
  atcCodeRef: { _id: atcCode, name: atcCode, type: 'com.halvestor.tulan.model.health.AtcCode' },
  vaccineType: language === 'tr' ? turkishType : englishType,
  vaccineKind: _id,
  infoLink: `https://vaccines.example/${_id.toLowerCase()}`,
}))

/** In the order of their vaccines. */
const immunizations = `
  HEPATITIS_B | Hepatit B | Hepatitis B
  HEPATITIS_A | Hepatit A | Hepatitis A
  TETANUS | Tetanos | Tetanus
  INFLUENZA | Grip | Influenza
  PNEUMOCOCCUS | Pnömokok | Pneumococcal disease
  MEASLES | Kızamık | Measles`

/** Vaccines with the disease that they protect against. */
export const vaccineNames = itemsOf(vaccineRows, 'tr').map((vaccine, index) => ({
  ...vaccine,
  immunizationRef: itemsOf(immunizations, 'tr')[index]!,
}))

/**
 * The ATC code has to stay the first column after the names, as in `vaccineRows`, since one
 * callback reads both tables when they are joined.
 */
const drugRows = `
  8699500010017 | Parasetamol 500 mg tablet | Paracetamol 500 mg tablets | N02BE01
  8699500010024 | İbuprofen 400 mg tablet | Ibuprofen 400 mg tablets | M01AE01
  8699500010031 | Amoksisilin 1000 mg tablet | Amoxicillin 1000 mg tablets | J01CA04
  8699500010048 | Setirizin 10 mg tablet | Cetirizine 10 mg tablets | R06AE07
  8699500010055 | Pantoprazol 40 mg tablet | Pantoprazole 40 mg tablets | A02BC02
  8699500010062 | Gümüş sülfadiazin krem | Silver sulfadiazine cream | D06BA01
  8699500010079 | Diklofenak jel | Diclofenac gel | M02AA15
  8699500010086 | Suni gözyaşı damlası | Artificial tears | S01XA20`

/**
 * Has to be initialised before `prescriptionTemplates`, which looks up names in it while the
 * module loads.
 */
export const drugs = itemsOf(drugRows, 'tr')

/**
 * Served as list 9.f. Route 1 is also written out in `line`, so its name has to be changed in both
 * places.
 */
const administrationRoutes = `
  1 | Ağızdan (oral) | By mouth
  2 | Cilt üzerine | On the skin
  3 | Göze | Into the eye
  4 | Kas içine | Into a muscle
  5 | Damar içine | Into a vein
  99 | Belirtilmemiş | Not stated`

/**
 * Code 1700 is repeated with its Turkish name in the seeds of the prescriptions, so the two have
 * to stay alike.
 */
const branches = `
  1000 | İç hastalıkları | Internal medicine
  1700 | İş ve meslek hastalıkları | Occupational medicine
  2900 | Göz hastalıkları | Ophthalmology
  4400 | Aile hekimliği | Family medicine
  9999 | Pratisyen hekim | General practitioner`

/** What a prescription says to the national insurance, by the name of the list. */
const insuranceLists: Record<string, string> = {
  '9.a': `
    1 | Normal | Normal
    2 | Kırmızı | Red
    4 | Yeşil | Green`,
  '9.b': `
    1 | Ayaktan Reçetesi | Outpatient
    2 | Yatan Hasta Reçetesi | Inpatient`,
  '9.c': `
    1 | Adet | Piece
    2 | Mililitre | Millilitre
    3 | Damla | Drop`,
  '9.e': `
    1 | Normal | Normal
    2 | İş Kazası | Accident at work
    5 | Meslek Hastalığı | Occupational disease`,
  '9.f': administrationRoutes,
}

/**
 * Builds one item of a template: `line('8699500010017', 3)` is paracetamol, one piece three times
 * a day. An id that is not in `drugRows` throws while the module loads, as the result of the
 * search is used unchecked.
 */
const line = (drugId: string, timesPerDosageTimeUnit: number) => ({
  _class: '.PrescriptionItem',
  drugId,
  name: drugs.find(({ _id }) => _id === drugId)!.name,
  amount: 1,
  dosageTimeUnit: 'DAILY',
  inEveryTimeUnitOfTimeUnit: 1,
  timesPerDosageTimeUnit,
  dosage: 1,
  medulaDosageUnit: { _class: '.MedulaDosageUnit', _id: '1', name: 'Adet' },
  administrationRoute: { _class: '.MedulaDrugAdministrationRoute', _id: '1', name: 'Ağızdan (oral)' },
})

/** What is usually prescribed for a diagnosis. */
export const prescriptionTemplates = [
  { name: 'Üst solunum yolu enfeksiyonu', diagnosis: 'J06', items: [line('8699500010017', 3)] },
  { name: 'Bel ağrısı', diagnosis: 'M54.5', items: [line('8699500010024', 2), line('8699500010079', 2)] },
  { name: 'Alerjik dermatit', diagnosis: 'L23', items: [line('8699500010048', 1)] },
  { name: 'Gastrit', diagnosis: 'K29', items: [line('8699500010055', 1)] },
].map(({ diagnosis, ...template }) => ({
  _id: `TEMPLATE-${diagnosis}`,
  _class: 'com.halvestor.tulan.model.template.prescription.CustomPrescriptionTemplate',
  ...template,
  diagnosis: [{ diagnosisRef: diagnosisRef(diagnosis), diagnosisSource: 'ICD10' }],
}))

/**
 * The drug and vaccine tables can simply be joined, because each begins with a line break and the
 * last row of one doesn't run into the first of the other. The keys are the names by which lists
 * are asked for, and two of them share the vaccines. Without an id, `drug-usage-procedure` gives
 * back the empty string instead of an entry.
 */
const references: Record<string, ReferenceList> = {
  vaccines,
  vaccine: vaccines,
  immunizations: named(immunizations),
  // Vaccines are drugs too.
  drugs: named(`${drugRows}${vaccineRows}`, (_id, [atcCode = '']) => ({ atcCodeRef: atcCodeRef(atcCode) })),
  'drug-usage-procedure': ({ rest: [_id = ''] }) =>
    _id && { _id, usageProcedureLink: `https://leaflets.example/${encodeURIComponent(_id)}` },
  'medula-branch-codes': named(branches),
  'medula-lists': ({ language }) =>
    Object.entries(insuranceLists).map(([_id, rows]) => ({ _id, items: itemsOf(rows, language) })),
}

export default defineArea({ references })
