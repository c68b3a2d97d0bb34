/*
 * Seeds three checklist templates for the first site: a varied fire round, a long yearly audit and
 * a small office list. The templates are written as plain sections with their questions inside.
 * `addTemplate` stores each question as a record of its own and leaves only references in the
 * section. The constants are built when the module loads, so the scales must already be available
 * from `checklistService` by then.
 */
import { checklistService } from '../../../src/features/inspections/checklistSpec/checklistService.ts'
import type { FieldDataType, ScaleId } from '../../../src/features/inspections/checklistSpec/checklistSpec.ts'
import { defineArea } from '../../areas.ts'
import { at } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/**
 * Questions with a date, number or free text as answer carry no weight here, while `onScale` gives
 * a weight of 1 unless told otherwise.
 */
interface Question {
  name: string
  fieldDataType: FieldDataType
  hint?: string
  itemWeight?: number
}

/**
 * The form in which templates are written above the seed; when stored, `questions` gives way to
 * `itemRefs`.
 */
interface Section {
  sectionName: string
  sectionDescription?: string
  questions: Question[]
}

/**
 * Takes the choices from the service that the client code uses, so that seeded questions offer the
 * same options and scores. `more` is spread last and therefore wins: a question given `itemWeight:
 * 3` does not fall back to 1.
 */
const onScale = (standardListId: ScaleId, name: string, more?: Partial<Question>): Question => ({
  name,
  fieldDataType: {
    _class: '.ChoiceFieldDataType',
    standardListId,
    choicesWithValues: checklistService.getStandardListOptions(standardListId),
  },
  itemWeight: 1,
  ...more,
})

/** Has every scale and every type of answer, and choices that ask for a comment, a photo and a finding. */
const fireRound: Section[] = [
  {
    sectionName: 'Kaçış yolları',
    sectionDescription: 'En uzak çalışma noktasından toplanma alanına kadar yürüyerek kontrol edin.',
    questions: [
      onScale('YESNO', 'Acil çıkış kapıları kilitsiz ve dışa açılır durumda mı?', {
        hint: 'Her kapıyı panik barına basarak deneyin.',
        itemWeight: 3,
      }),
      onScale('EXISTING_NONEXISTING', 'Yönlendirme levhaları ve kaçış planı'),
      onScale('SUFFICIENT_INSUFFICIENT', 'Acil durum aydınlatması', { itemWeight: 2 }),
      onScale('ONE_FIVE', 'Koridorların düzeni ve temizliği', { hint: '1: geçilemiyor, 5: tamamen açık' }),
    ],
  },
  {
    sectionName: 'Söndürme ekipmanı',
    questions: [
      {
        name: 'Yangın söndürücülerin durumu',
        hint: 'Mühür, pim, hortum ve manometreye bakın.',
        itemWeight: 2,
        fieldDataType: {
          _class: '.ChoiceFieldDataType',
          choicesWithValues: [
            { choiceName: 'Kullanıma hazır', score: 2, choiceEffect: 'POSITIVE' },
            { choiceName: 'Bakımı yaklaşmış', score: 1, choiceEffect: 'NEUTRAL', requiresComment: true },
            {
              choiceName: 'Boş veya hasarlı',
              score: 0,
              choiceEffect: 'NEGATIVE',
              requiresPhoto: true,
              requiresFinding: true,
            },
          ],
        },
      },
      { name: 'Söndürücülerin son dolum tarihi', fieldDataType: { _class: '.DateFieldDataType' } },
      {
        name: 'Hidrant hattı basıncı (bar)',
        fieldDataType: { _class: '.NumberFieldDataType', minValue: 0, maxValue: 16 },
      },
    ],
  },
  {
    sectionName: 'Algılama ve hazırlık',
    questions: [
      onScale('FAIL_PASS', 'Alarm butonu ve siren testi', { itemWeight: 3 }),
      onScale('ONE_THREE', 'Çalışanlar toplanma alanını biliyor mu?', { hint: 'Rastgele üç kişiye sorun.' }),
      {
        name: 'Diğer gözlemler',
        fieldDataType: { _class: '.TextFieldDataType', minLength: 0, maxLength: 500 },
      },
    ],
  },
]

/**
 * Gives no weights, so its three questions count the same.
 */
const office: Section[] = [
  {
    sectionName: 'Ergonomi',
    questions: [
      onScale('YESNO', 'Ekranın üst kenarı göz hizasında mı?'),
      onScale('YESNO', 'Sandalyenin yüksekliği ve bel desteği ayarlanabiliyor mu?'),
      onScale('SUFFICIENT_INSUFFICIENT', 'Masa aydınlatması'),
    ],
  },
]

/**
 * The pattern swallows the line break and indentation after a comma as well as a plain space, so
 * `Boyahane` comes out without blanks in front. The list yields fifteen areas, each a section of
 * the yearly audit.
 */
const plantAreas =
  `Mal kabul, Hammadde deposu, Kimyasal deposu, Kesim, Pres hattı, Kaynakhane, Talaşlı imalat,
  Boyahane, Montaj, Paketleme, Sevkiyat, Bakım atölyesi, Kazan dairesi, Trafo merkezi, Atık sahası`.split(
    /,\s+/,
  )

/**
 * One question a line. Commas cannot part them, since some questions contain one, so the split is
 * at a line break followed by indentation; a line without indentation would stick to the one
 * before. Fifteen areas times these twenty questions make the 300, and the audit's description
 * speaks of twenty too, so a change here touches both.
 */
const askedEverywhere = `Yürüyüş yolları işaretli ve açık mı?
  Zemin kuru, düzgün ve kaymaz durumda mı?
  Aydınlatma yapılan iş için yeterli mi?
  Havalandırma çalışıyor mu?
  Acil çıkışların önü açık mı?
  Yangın söndürücülere kolayca ulaşılıyor mu?
  İlk yardım dolabı eksiksiz mi?
  Elektrik panoları kapalı ve kilitli mi?
  Kablolar ve prizler hasarsız mı?
  Hareketli parçaların koruyucuları takılı mı?
  Acil durdurma butonları çalışıyor mu?
  Periyodik kontrol etiketleri güncel mi?
  El aletleri sağlam ve yerinde mi?
  Malzemeler devrilmeyecek biçimde istiflenmiş mi?
  Kimyasal kapları etiketli mi?
  Atıklar türüne göre ayrılmış mı?
  Sağlık ve güvenlik işaretleri okunuyor mu?
  Çalışma talimatları asılı mı?
  Çalışanlar gerekli KKD'leri kullanıyor mu?
  Önceki denetimin bulguları giderilmiş mi?`.split(/\n\s+/)

/** 300 questions. */
const yearlyAudit: Section[] = plantAreas.map((sectionName) => ({
  sectionName,
  questions: askedEverywhere.map((name) => onScale('YESNO', name)),
}))

/**
 * Stores the questions while the sections are being mapped, so that the template can refer to them
 * in their written order. `fields` is spread first, which means that it cannot override the
 * revision number, the count, the sections or the date.
 */
function addTemplate(
  samples: Samples,
  site: Site,
  daysAgo: number,
  sections: Section[],
  fields: object,
): void {
  const creationDate = at(daysAgo)
  // Takes just the question, so it can go straight to `map`, whose extra index and array are
  // ignored. Each question gets the creation date of its template.
  const add = (question: Question) =>
    refTo('checklist-spec-item', samples.add('checklist-spec-item', site, { ...question, creationDate }))
  samples.add('checklist-spec', site, {
    ...fields,
    revisionNumber: 1,
    questionCount: sections.flatMap(({ questions }) => questions).length,
    sections: sections.map(({ questions, ...section }) => ({ ...section, itemRefs: questions.map(add) })),
    creationDate,
  })
}

export default defineArea({
  seeds: {
    checklistTemplates: {
      after: ['equipment'],
      // Only the first site is taken from the list, and there has to be one.
      fill({ samples, sites: [provider] }) {
        addTemplate(samples, provider, 200, fireRound, {
          name: 'Aylık yangın güvenliği turu',
          description: 'Her ayın ilk haftasında, söndürme ekibinden bir kişiyle birlikte yapılır.',
          calculationNeeded: true,
        })
        addTemplate(samples, provider, 150, yearlyAudit, {
          name: 'Yıllık kapsamlı tesis denetimi',
          description: 'Tesisin bütün bölümleri aynı yirmi soruyla denetlenir.',
          calculationNeeded: true,
        })
        // An empty `restrictToClasses` restricts nothing: the template filter lets such a template
        // through for whatever class is asked.
        addTemplate(samples, provider, 90, office, { name: 'Ofis', restrictToClasses: [] })
      },
    },
  },
})
