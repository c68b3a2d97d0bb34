/*
 * Serves a small list of medical terms and everything around adverse reaction reports: their
 * filters, their names and the samples. The terms are looked up from the same table by the two
 * routes and by the seed. A report's name is derived from its drug and its reactions; it is set by
 * default on creation and worked out again after each update. The sample rows refer to drugs by
 * key, so the seed runs after `drugs`.
 */
import type {
  AdverseReaction,
  LowLevelTerm,
} from '../../../src/features/literature-scan/reaction/reaction.ts'
import { defineArea } from '../../areas.ts'
import { notFound } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'
import { day, daysAgo } from '../../seed/random.ts'
import { itemOf, itemsOf, rowsOf } from '../../seed/table.ts'
import { drugRef, pharma, pharmaCompanyRef, sampleDrugs } from './drugs.ts'

/** Invented terms with invented codes: the real list needs a licence. */
const terms = `
  90000011 | Deri döküntüsü | Skin rash
  90000012 | Kaşıntı | Itching
  90000013 | Ürtiker | Urticaria
  90000014 | Uygulama yerinde kızarıklık | Redness at the application site
  90000015 | Uygulama yerinde yanma | Burning at the application site
  90000021 | Bulantı | Nausea
  90000022 | Kusma | Vomiting
  90000023 | Karın ağrısı | Abdominal pain
  90000024 | İshal | Diarrhoea
  90000025 | Mide kanaması | Gastric bleeding
  90000031 | Baş ağrısı | Headache
  90000032 | Baş dönmesi | Dizziness
  90000033 | Uyku hali | Drowsiness
  90000034 | Bulanık görme | Blurred vision
  90000041 | Karaciğer enzimlerinde yükselme | Liver enzymes increased
  90000042 | Kreatinin yüksekliği | Creatinine increased
  90000043 | Trombosit sayısında düşme | Platelet count decreased
  90000051 | Anafilaksi | Anaphylaxis
  90000052 | Anjiyoödem | Angioedema
  90000053 | Nefes darlığı | Shortness of breath
  90000061 | Astım | Asthma
  90000062 | Hipertansiyon | Hypertension
  90000063 | Tip 2 diyabet | Type 2 diabetes
  90000064 | Penisilin alerjisi | Penicillin allergy`

const _class = 'com.halvestor.tulan.model.meddra.LowLevelTerm'
/**
 * Sample records hold the Turkish names, whereas the routes below answer in the user's language.
 */
const termOf = (id: string): LowLevelTerm => ({ ...itemOf(terms, 'tr', id), _class })
/**
 * Ids are separated by spaces. An empty or missing cell gives an empty list, because the blank
 * piece left by `split` is filtered out.
 */
const listOf = (ids = ''): LowLevelTerm[] => ids.split(' ').filter(Boolean).map(termOf)

type StoredReaction = StoredRecord & AdverseReaction & { _id: string }

/** "Fervanol: Skin rash" */
function nameOf({ drugRef: drug, reactions = [] }: Partial<AdverseReaction>): string {
  // Reactions without a term are passed over, and a missing half takes its colon with it: a drug
  // without reactions is named “Fervanol” alone.
  const names = reactions.flatMap(({ meddraItem }) => meddraItem?.name ?? [])
  return [drug?.name, names.join(', ')].filter(Boolean).join(': ')
}

/** drug | reactions | serious | outcome | reported, days ago | passed on after days | source | submitter | patient | history | findings */
const rows = `
  fervanol | 90000011 90000012 | no | RECOVERED | 21 | 9 | SPONTANEOUS | PHARMACIST | A.K. FEMALE 34 62 | |
  fervanol-forte | 90000041 | yes | RECOVERING | 12 | | SPONTANEOUS | PHYSICIAN | M.T. MALE 58 81 | 90000063 | 90000041
  ibrelin | 90000025 90000023 | yes | RECOVERED | 64 | 19 | LITERATURE | LITERATURE | H.S. MALE 71 74 | 90000062 | 90000043
  ibrelin | 90000021 | no | RECOVERED | 96 | 30 | SPONTANEOUS | PATIENT | E.D. FEMALE 27 55 | |
  amoksera | 90000051 90000053 | yes | RECOVERED | 140 | 2 | SPONTANEOUS | PHYSICIAN | S.Y. FEMALE 45 70 | 90000064 |
  amoksera | 90000024 | no | RECOVERED | 33 | | SPONTANEOUS | PHARMACIST | B.A. MALE 8 27 | |
  setrivia | 90000033 | no | RECOVERED | 205 | 41 | SPONTANEOUS | PATIENT | N.C. FEMALE 39 66 | |
  flexoren | 90000014 90000015 | no | RECOVERING | 28 | | SPONTANEOUS | PHARMACIST | O.G. MALE 52 88 | 90000061 |
  noraltin | 90000052 | yes | RECOVERED | 19 | | CLINICAL_STUDY | PHYSICIAN | T.E. MALE 63 79 | 90000062 | 90000042
  alervina | 90000031 | no | UNKNOWN | 480 | 60 | LITERATURE | LITERATURE | | |`

function fieldsOf(cells: string[]) {
  const [key = '', codes, serious, result, reported, passedOn, source, submitterType] = cells
  // The last three cells are patient, history and findings, in the order of the heading above the
  // table.
  const [patient = '', history, findings] = cells.slice(8)
  // Four parts separated by spaces: “A.K. FEMALE 34 62” is initials, gender, age and weight. With
  // an empty cell the initials are blank, and the record gets no `patient` at all.
  const [initials, gender, age, weight] = patient.split(' ')
  const drug = sampleDrugs.find((one) => one.key === key)!
  const [, amount, unit] = /(\d+) (mg|ml)/.exec(drug.packageName)!
  const reportingDate = daysAgo(Number(reported))
  // A serious reaction has 15 days and any other 90, counted up to the day it was passed on, or up
  // to the seeding if it wasn't. The first “ibrelin” row is serious and took 19 days, so it is
  // late; “fervanol-forte” is serious and still waiting after 12, so it isn't.
  const isLate = Number(passedOn || reported) > (serious === 'yes' ? 15 : 90)
  // The dates hang on the reporting day: the reaction began 4 days earlier, and passing on is
  // counted forward from it. “fervanol” was reported 21 days ago and passed on after 9, which
  // makes 12 days ago. Without that number, `authorityReportDate` is left out.
  const reaction = {
    state: 'INITIAL',
    drugRef: drugRef(key),
    companyRef: pharmaCompanyRef(drug.company),
    ...(initials && { patient: { initials, gender, age: Number(age), weight: Number(weight) } }),
    adverseReactionEffect: {
      startDate: reportingDate - 4 * day,
      seriousness: serious === 'yes' ? 'SERIOUS' : 'NOT_SERIOUS',
      result,
    },
    reactions: listOf(codes).map((meddraItem) => ({ meddraItem })),
    labResultsMeddraItems: listOf(findings),
    medicalHistoryMeddraItems: listOf(history),
    suspectedDrugs: [{ name: drug.name, amount: Number(amount), unit }],
    accompanyingDrugs: [],
    drugsForAdverseEffect: [],
    reportingDate,
    ...(passedOn && { authorityReportDate: reportingDate + Number(passedOn) * day }),
    dateCheck: { description: isLate ? 'Süresi geçti' : 'Süresinde', isLate },
    source,
    submitter: { submitterType },
    assigneeRef: pharma.administrator,
    creationDate: reportingDate,
  } as unknown as AdverseReaction & { creationDate: number }
  // The name comes last because it is made from the finished drug and reactions.
  return { ...reaction, name: nameOf(reaction) }
}

/**
 * Number makes the result comparable with the filter values, which are converted in the same way.
 */
const reportedOn = ({ reportingDate, creationDate }: StoredRecord) => Number(reportingDate ?? creationDate)

export default defineArea({
  routes(app) {
    app.get('/tulan/pharma/meddra/:code', (c) => {
      // The table is read in the user's language, so one code can come back with a Turkish or an
      // English name.
      const term = itemsOf(terms, c.var.user.languageId.toLowerCase()).find(
        ({ _id }) => _id === c.req.param('code'),
      )
      if (!term) throw notFound()
      return c.json({ ...term, _class })
    })
    app.post('/tulan/pharma/meddra/query', async (c) => {
      const language = c.var.user.languageId.toLowerCase()
      const { nameLike = '' } = await c.req.json<{ nameLike?: string }>()
      // Search text and names are lowered by the same language's rules; in Turkish “KAŞINTI” then
      // finds “Kaşıntı”, which general rules would miss.
      const wanted = nameLike.toLocaleLowerCase(language)
      // Codes match from their beginning, names anywhere: “9000001” lists the five terms from
      // 90000011 to 90000015. An empty search text lists all terms, since every code starts with
      // it.
      const list = itemsOf(terms, language)
        .filter(
          ({ _id, name }) => _id.startsWith(wanted) || name.toLocaleLowerCase(language).includes(wanted),
        )
        .map((term) => ({ ...term, _class }))
      return c.json({ list })
    })
  },
  filters: {
    'pharma/adverse-reaction': {
      // The filter value may be one id or a list, and one matching reaction is enough.
      lltIds: (wanted, record) =>
        ((record as StoredReaction).reactions ?? []).some(({ meddraItem }) =>
          [wanted].flat().includes(meddraItem?._id),
        ),
      // A report without a date counts from the day on which it was entered.
      reportingDateFrom: (wanted, record) => reportedOn(record) >= Number(wanted),
      // Both ends of the period are included. `dateFrom` and `dateTo` compare the same day under
      // other names.
      reportingDateTo: (wanted, record) => reportedOn(record) <= Number(wanted),
      dateFrom: (wanted, record) => reportedOn(record) >= Number(wanted),
      dateTo: (wanted, record) => reportedOn(record) <= Number(wanted),
    },
  },
  defaults: { 'pharma/adverse-reaction': (sent) => ({ name: nameOf(sent as Partial<AdverseReaction>) }) },
  afterUpdate: {
    'pharma/adverse-reaction': (now, _before, _records, { store }) => {
      // Changing the drug or a reaction changes the name, so it is compared after each update and
      // stored only if it differs. The record that was passed in is changed as well.
      const name = nameOf(now as StoredReaction)
      if (name !== now.name) store.put('pharma/adverse-reaction', Object.assign(now, { name }))
    },
  },
  seeds: {
    adverseReactions: {
      after: ['drugs'],
      fill({ samples }) {
        for (const cells of rowsOf(rows)) samples.add('pharma/adverse-reaction', pharma, fieldsOf(cells))
      },
    },
  },
})
