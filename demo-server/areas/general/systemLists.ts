/*
 * Holds fixed lists that are the same for every tenant: document categories, help videos and the
 * legends of risk-scoring methods. The texts are kept as tables with a Turkish and an English
 * column, which helpers turn into items in the language of the request. The references object at
 * the end ties these lists to the keys by which the reference route finds them; whatever follows a
 * key in the address arrives as rest. A list that depends on language or rest is a function, while
 * plain arrays are answered as they stand.
 */
import { defineArea, type ReferenceList } from '../../areas.ts'
import { itemsOf, named } from '../../seed/table.ts'

/** Categories of documents: what they belong to, and for how many months they are good. */
const documentCategories = `
  RC10 | Fotoğraf ve genel doküman | Photo or general document
  RC11 | Çizim görseli | Image for drawings
  RC12 | Logo | Logo
  RC13 | Kroki Çizimi | Floor plan
  RC14 | Tatbikat dokümanı | Drill document
  RC15 | Eğitim dokümanı | Training document
  RC16 | Risk değerlendirme dokümanı | Risk assessment document
  RC17 | KKD zimmet tutanağı | Receipt for protective equipment
  RC18 | Sağlık dokümanı | Health document
  RC23 | Laboratuvar sonucu | Laboratory result
  RC25 | Yıllık çalışma planı | Annual activity plan
  RC26 | Yıllık eğitim planı | Annual training plan
  RC27 | İzleme planı | Monitoring plan
  RC36 | Kurul tutanağı | Committee minutes
  RC42 | Güvenlik bilgi formu | Safety data sheet
  RC48 | Kontrol raporu | Inspection report
  RC51 | Psikoteknik rapor | Psychotechnic report
  RC53 | Politika ve prosedür | Policy or procedure
  RC87 | Aşı kartı | Vaccination card
  RC90 | Şablon | Template
  RC91 | Alt işveren firma dokümanı | Subcontractor document
  RC101 | SGK işe giriş bildirgesi | Social security registration | PERSON
  RC102 | İSG eğitim belgesi | OHS training certificate | PERSON | 12
  RC103 | Sağlık raporu | Fitness certificate | PERSON | 12
  RC104 | Mesleki yeterlilik belgesi | Vocational qualification | PERSON | 60
  RC105 | Yüksekte çalışma belgesi | Certificate for work at height | PERSON | 24
  RC111 | Makine periyodik kontrol raporu | Machine inspection report | EQUIPMENT | 12
  RC112 | Makine sigortası | Machine insurance | EQUIPMENT | 12
  RC121 | Alt işveren sözleşmesi | Subcontract | JOB
  RC122 | Risk değerlendirmesi | Risk assessment | JOB | 24
  RC123 | İşe başlama tutanağı | Start-of-work report | JOB
  RC127 | Kurs dokümanı (PDF) | Course document (PDF)`

/**
 * Receives the columns that follow the two names. RC102 has PERSON and 12, so it expires after 12
 * months. RC121 has the scope JOB but no months and doesn't expire, and RC10 has neither and falls
 * back to GENERAL. The months are converted because table cells are text.
 */
const documentCategory = (_id: string, [categoryScope, months]: string[]) => ({
  _class: '.ResourceCategory',
  categoryScope: categoryScope ?? 'GENERAL',
  expirable: !!months,
  expiresInMonths: months && Number(months),
})

/**
 * The table is read anew on each call, since the names depend on the language that the caller
 * passes.
 */
export const documentCategoriesIn = (language: string) =>
  itemsOf(documentCategories, language, documentCategory)

/** Help videos with the modules that they explain. */
const videoRows = `
  137 | Kokpiti tanıyın | Get to know the cockpit
  138 | Uygunsuzluk nasıl açılır? | How to report a non-conformity | NCR NCRSET
  139 | Eğitim planlama ve sertifikalar | Planning trainings and certificates | TRAINING CERTIFICATE
  140 | Periyodik muayene takibi | Keeping track of examinations | MANDATORY_EXAM HEALTHCARE
  141 | Kaza araştırması ve kök neden analizi | Investigating an accident | INCIDENT ROOTCAUSE
  142 | Alt işveren evraklarının onayı | Approving subcontractor documents | SUBCONTRACTOR`

/**
 * Modules are separated by spaces within one column. Video 138 gets NCR and NCRSET and a true
 * moduleDescriptor. Video 137 has no such column; splitting its empty default yields one empty
 * string, which the filter removes, so its list is empty and the flag false.
 */
const videos = named(videoRows, (_id, [modules = '']) => ({
  path: `rest/sample-video/${_id}`,
  description: '',
  moduleDescriptor: !!modules,
  moduleIds: modules.split(' ').filter(Boolean),
}))

/** What a step of a risk scale means, by method; one table an input. */
const legends: Record<string, { input: string; rows: string }[]> = {
  MATRIX: [
    {
      input: 'probability',
      rows: `
        1 | Çok küçük: yılda birden az | Very low: less than once a year
        2 | Küçük: yılda bir | Low: once a year
        3 | Orta: üç ayda bir | Medium: every three months
        4 | Yüksek: ayda bir | High: once a month
        5 | Çok yüksek: haftada bir veya her gün | Very high: every week or day`,
    },
    {
      input: 'severity',
      rows: `
        1 | Çok hafif: iş saati kaybı yok | Very slight: no lost hours
        2 | Hafif: iş günü kaybı yok, ilk yardım | Slight: first aid, no lost days
        3 | Ciddi: hafif yaralanma, tedavi gerekir | Moderate: treatment needed
        4 | Çok ciddi: ağır yaralanma, meslek hastalığı | Serious: severe injury, occupational disease
        5 | Felaket: ölüm, sürekli iş göremezlik | Disastrous: death, permanent disability`,
    },
    {
      input: 'riskScore',
      rows: `
        1 | 1 Önemsiz | 1 Negligible
        2 | 2-6 Düşük | 2-6 Low
        8 | 8-12 Orta | 8-12 Medium
        15 | 15-20 Yüksek | 15-20 High
        25 | 25 Katlanılamaz | 25 Intolerable`,
    },
  ],
  FINE_KINNEY: [
    {
      input: 'probability',
      rows: `
        0.2 | Pratik olarak imkânsız | Practically impossible
        0.5 | Zayıf ihtimal | Conceivable
        1 | Oldukça düşük ihtimal | Remotely possible
        3 | Nadir fakat olabilir | Unusual but possible
        6 | Kuvvetle muhtemel | Quite possible
        10 | Çok kuvvetli ihtimal | Might well be expected`,
    },
    {
      input: 'severity',
      rows: `
        1 | Ucuz atlatma | Noticeable
        3 | Küçük hasar, ilk yardım | Important
        7 | Önemli zarar, yaralanma | Serious
        15 | Kalıcı hasar, iş kaybı | Very serious
        40 | Öldürücü kaza | Disaster
        100 | Birden çok ölümlü kaza | Catastrophe`,
    },
  ],
}

// Shares the probability and severity tables with MATRIX and replaces the third, the risk score,
// in a copy, so MATRIX keeps its own. The index relies on the order of the tables there. Each band
// is keyed by its lowest score: a 5 lies in the band 2 (2-6, low) under MATRIX, but in the band 5
// (5-12, notable) here.
legends.PEAR_MATRIX_COMBINED = legends.MATRIX!.with(2, {
  input: 'riskScore',
  rows: `
    1 | 1 İhmal edilebilir | 1 Negligible
    2 | 2-4 Kabul edilebilir | 2-4 Acceptable
    5 | 5-12 Dikkate değer (ALARP) | 5-12 Notable (ALARP)
    15 | 15-20 Önemli | 15-20 Significant
    25 | 25 Kabul edilemez | 25 Unacceptable`,
})

/**
 * Expects the method and the position of a table after the key. FINE_KINNEY/1 gives the severity
 * table with the values 1, 3, 7, 15, 40 and 100. The ids become numbers, so fractions such as 0.2
 * have to be written with a point.
 */
const legend: ReferenceList = ({ language, rest: [method = '', number] }) => {
  // The method comes from the address, so only own keys count. Methods without legends, such as
  // SIMPLIFIED, end up undefined here, and the reference route answers that as not found.
  const tables = Object.hasOwn(legends, method) && legends[method]
  // A missing or unreadable number becomes NaN, which is no index of the array, so it gives
  // undefined just like a position past the end.
  const table = tables ? tables[Number(number)] : undefined
  return (
    table && {
      input: table.input,
      rows: itemsOf(table.rows, language).map(({ _id, name }) => ({ value: Number(_id), name })),
    }
  )
}

/**
 * Keys may overlap: the route tries the longest first, so videos/applicable is found before
 * videos. The subtypes need an owner in the address and are undefined without one, though the
 * owner doesn't change the list. Plain arrays, such as the available methods, accept no further
 * segments.
 */
const references: Record<string, ReferenceList> = {
  'resource-categories/filtered': ({ language }) => documentCategoriesIn(language),
  'subcontractor-document-subtypes': ({ rest: [ownerId] }) =>
    ownerId && ['RC104|Kaynakçı', 'RC104|Vinç operatörü', 'RC105|İskele kurulumu'],
  videos,
  video: videos,
  'videos/applicable': videos,
  'guided-tours/applicable': [{ _id: 'product_short_tour_2' }],
  'risk-scoring-methods/available': ['MATRIX', 'FINE_KINNEY', 'PEAR_MATRIX_COMBINED', 'SIMPLIFIED', 'KESTRA'],
  'risk-scoring-methods/method-legend': legend,
}

export default defineArea({ references })
