/*
 * Fills the demo with trainings in Turkish. Text tables become a catalogue of courses, a quiz with
 * its questions and one certificate spec, stored once under the first site. Each Turkish-speaking
 * site then gets sessions that refer to this catalogue: the yearly basic training in groups, and
 * the extras of its company. A completed session of the basic course also yields a log and a
 * certificate for everyone who passed.
 */
import { defineArea } from '../../areas.ts'
import { rowsOf } from '../../seed/table.ts'
import type { StoredRecord } from '../../records/store.ts'
import { hazardOf, type Employee } from '../../seed/employees.ts'
import { at, day, minute } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import { hostedVideo } from '../training-content/sampleVideos.ts'

/** Trainings: id of the system's own | name | minutes | months that it is good for | topics. */
const trainings = rowsOf(`
  TDK | Temel İSG eğitimi | 480 | 12 | Çalışma mevzuatı, Hastalıktan korunma, Risk etmenleri, KKD kullanımı
  ATDK | Alt işveren oryantasyonu | 60 | 12 | Saha kuralları, Acil durumlar
  DK | Destek elemanı eğitimi | 240 | 24 | Yangınla mücadele, Tahliye
  | Yüksekte çalışma | 480 | 24 | Düşüş durdurma, İskele kullanımı, Kurtarma
  | Forklift güvenli kullanımı | 240 | 36 | Günlük kontrol, Yük dengesi
  | İlk yardım bilinci | 120 | 36 | Kanama, Yanık, Temel yaşam desteği
  | Kimyasallarla güvenli çalışma | 120 | 24 | Etiketler, Güvenlik bilgi formu, Dökülme`)

/**
 * The categories are kept beside the spec because a short training stores none there: “İlk yardım
 * bilinci” has an empty list in its spec but three topics of 40 minutes here.
 */
interface Course {
  spec: StoredRecord
  minutes: number
  categories: { _id: string; name: string; defaultDurationMins: number }[]
}

/**
 * The courses keep the order of the table: place 0 is the basic training, and the extras pick
 * theirs by number. A row put in the middle shifts those numbers.
 */
interface TrainingCatalogue {
  courses: Course[]
  certificate: StoredRecord
}

const always = { _class: '.AlwaysNecessaryNecessityStrategy' }
const everybody = { _class: '.CompanyScaleRequiredRequirementStrategy' }

/**
 * The questions are a constant declared further down. Reading them works because fill calls this
 * function after the whole module has been evaluated.
 */
function addTrainingSpecs(samples: Samples, provider: Site): TrainingCatalogue {
  const creationDate = at(700)
  const video = samples.add('video-resource', provider, {
    ...hostedVideo('five-steps.webm'),
    name: 'Güvenli çalışmanın beş adımı',
    description: 'Her işten önce durup düşünmek için beş adım.',
    durationInMilliseconds: 10_000,
    creationDate,
  })
  const harness = samples.add('video-resource', provider, {
    ...hostedVideo('harness.m3u8'),
    name: 'Emniyet kemeri nasıl takılır?',
    description: 'Kemeri kontrol etmek, bağlantı noktası seçmek ve bağlı kalmak.',
    durationInMilliseconds: 6000,
    creationDate,
  })
  const quiz = samples.add('quiz-spec', provider, { name: 'Temel İSG sınavı', creationDate })
  // The quiz is stored first since each question refers back to it; its own list is set
  // afterwards. The first option of a row is the right one.
  quiz.questionRefs = questions.map(([description, ...options]) => {
    const question = samples.add('question', provider, {
      relatedQuizSpecRef: refTo('quiz-spec', quiz),
      name: description,
      description,
      choiceType: 'SINGLE',
      options: options.map((option, index) => ({ description: option, correct: index === 0 })),
      creationDate,
    })
    return refTo('question', question)
  })
  const courses = trainings.map(([id, name = '', minutes, , topics = '']): Course => {
    // Rows without an id take the first three letters of the name, in Turkish capitals:
    // “Kimyasallarla” gives KİM, with the dot. Category ids build on the code, so two trainings
    // must not share one.
    const code = id || name.slice(0, 3).toLocaleUpperCase('tr')
    const list = topics.split(', ')
    // Topics share the time equally: the 480 minutes of TDK over four topics make 120 each, with
    // the ids TDK.1 to TDK.4.
    const categories = list.map((topic, index) => ({
      type: 'com.halvestor.tulan.model.training.TrainingCategory',
      _id: `${code}.${index + 1}`,
      name: topic,
      defaultDurationMins: Number(minutes) / list.length,
    }))
    const spec = samples.add('custom-training-spec', provider, {
      ...(id && { _id: id }),
      _class: '.CustomTrainingSpec',
      name,
      code,
      description: `${name}: ${topics}.`,
      certificateDescription: `“${name}” konulu eğitimi başarıyla tamamlamıştır.`,
      minDurationInMinutesCalculator: {
        _class: '.FixedValueMinDurationCalculator',
        fixedValueInMinutes: Number(minutes),
      },
      necessityStrategy: id === 'TDK' ? always : { _class: '.NotNecessaryNecessityStrategy' },
      requirementStrategy: everybody,
      // Short trainings are not split.
      defaultTrainingCategories: id || Number(minutes) >= 480 ? categories : [],
      remoteApplicable: true,
      remoteTraining: id === 'TDK',
      relatedVideoResources: id === 'TDK' ? [video, harness].map((one) => refTo('video-resource', one)) : [],
      quizRequired: id === 'TDK',
      quizInfo:
        id === 'TDK'
          ? {
              quizSpecRef: { ...refTo('quiz-spec', quiz), numberOfQuestion: String(questions.length) },
              numberOfQuestion: 3,
              requiredScore: 70,
            }
          : undefined,
      creationDate,
    })
    return { spec, minutes: Number(minutes), categories }
  })
  const certificate = samples.add('custom-certificate-spec', provider, {
    _class: '.CustomCertificateSpec',
    name: 'Temel İSG belgesi',
    description: 'Temel İSG eğitimini tamamlayanlara verilir.',
    trainingType: 'ISG',
    renewalMinDurationInMinutes: 240,
    minDurationInMinutesCalculator: { _class: '.FixedValueMinDurationCalculator', fixedValueInMinutes: 480 },
    validityPeriodCalculator: { _class: '.FixedValueValidityPeriodCalculator', fixedValueInMonths: 12 },
    necessityStrategy: always,
    requirementStrategy: everybody,
    requiredTrainingSpecRefs: [refTo('custom-training-spec', courses[0]!.spec)],
    remoteApplicable: true,
    creationDate,
  })
  return { courses, certificate }
}

/** Question, right answer, wrong answers. */
const questions = rowsOf(`
  Ramak kala olayı kime bildirilir? | Herkes bildirir, İSG birimine | Yalnızca ustabaşına | Kimseye
  Yangında ilk yapılacak nedir? | Alarm vermek | Eşyaları toplamak | Asansöre binmek
  Hasarlı sapanla ne yapılır? | Kullanımdan kaldırılır | Yarım yükle kullanılır | Bantlanır
  Baret ne sıklıkla kontrol edilir? | Her kullanımdan önce | Yılda bir | Düşünce`)

/** A session with those who came; everyone who passed gets what it is good for. */
function addSession(
  samples: Samples,
  site: Site,
  { courses, certificate }: TrainingCatalogue,
  course: Course,
  days: number,
  attendees: Employee[],
): void {
  const { spec, minutes, categories } = course
  const { chance } = site
  const dueDate = at(days, 9)
  const endDate = dueDate + minutes * minute
  // Past sessions are completed, but one held less than 12 days ago stays open with a chance of
  // one half. So 12 days ago is surely completed, 10 may be either, and a negative number is still
  // to come.
  const completed = days > 0 && !(days < 12 && chance.chance(0.5))
  const references = attendees.map((employee) => refTo('employee', employee))
  // Each attendee of a completed session fails with a chance of 4 percent. An open session has no
  // failures and stores no result.
  const failed = completed ? references.filter(() => chance.chance(0.04)) : []
  const passed = references.filter((one) => !failed.includes(one))
  const specRef = refTo('custom-training-spec', spec)
  // Empty for a short training that is not split. The session then has no durations by category,
  // and its state is NOT_APPLICABLE.
  const topics = spec.defaultTrainingCategories as typeof categories
  // The state of a split training follows from age: completed 46 days ago counts as sent, 45 days
  // ago does not yet. The creation date is at least two days back, even for a session still to
  // come.
  const session = samples.of('training', site, {
    name: spec.name,
    title: spec.name,
    description: spec.description,
    companyRefs: [site.companyRef],
    specRefs: [specRef],
    specDurations: {
      [spec._id]: {
        duration: minutes,
        categoryDurations: topics.map((categoryRef) => ({
          categoryRef,
          duration: categoryRef.defaultDurationMins,
        })),
      },
    },
    dueDate,
    endDate,
    durationInMilliseconds: minutes * minute,
    durationInMinutes: minutes,
    autoCalculateTrainingDuration: true,
    certificationDate: completed ? endDate : undefined,
    trainingLocation: `${site.company.name} eğitim salonu`,
    remoteTrainingInfo: {},
    certificateDescription: spec.certificateDescription,
    attendeeRefs: references,
    totalAttendee: references.length,
    result: completed ? { successfulEmployeeRefs: passed, failedEmployeeRefs: failed } : undefined,
    assigneeRefs: [site.safety],
    supervisingUserRef: site.safety,
    organizer: 'Karaçınar Ortak Sağlık Güvenlik Birimi',
    completed,
    ministerySendState: topics.length
      ? completed && days > 45
        ? 'STEP2_SUCCESSFUL'
        : 'NOT_SENT'
      : 'NOT_APPLICABLE',
    creationDate: Math.min(dueDate - 12 * day, at(2)),
  })
  // Compared by identity, so the course has to be the very object of the catalogue. The extras end
  // here, without logs or certificates.
  if (!completed || course !== courses[0]) return
  for (const employeeRef of passed) {
    const log = samples.of('training-log', site, {
      name: spec.name,
      companyRefs: [site.companyRef],
      attendeeRef: employeeRef,
      creatingEntityRef: refTo('training', session),
      specRef,
      certificationDate: endDate,
      durationInMinutes: minutes,
      specCategoryDurations: categories.map(({ _id, name, defaultDurationMins }) => ({
        categoryRef: { _id, name },
        duration: defaultDurationMins,
      })),
      creationDate: endDate,
    })
    // Made after the log, which it refers to. It is good for 365 days from the end of the session,
    // in keeping with the 12 months in the certificate spec.
    samples.of('training-certificate', site, {
      employeeRef,
      certificateSpecRef: refTo('custom-certificate-spec', certificate),
      specRefs: [specRef],
      certificationDate: endDate,
      expiryDate: endDate + 365 * day,
      durationInMilliseconds: minutes * minute,
      renewal: chance.chance(0.6),
      trainingLogRefs: [refTo('training-log', log)],
      completed: chance.chance(0.95),
      creationDate: endDate,
    })
  }
}

/** Special trainings that followed accidents, or come next: company, number of the training, days ago. */
const extras: [company: string, course: number, days: number][] = [
  ['shipyard', 3, 190],
  ['shipyard', 3, 160],
  ['shipyard', 3, -12],
  ['foundry', 5, -5],
  ['cold', 6, 25],
  ['metal', 4, 70],
  ['automotive', 4, -20],
]

/** Everybody has the basic training once a year, in groups; a few have missed it. */
function addTrainings(samples: Samples, site: Site, catalogue: TrainingCatalogue): void {
  if (site.language !== 'tr') return
  const { chance, employees } = site
  const size = 22
  // Whoever is left out here gets no basic training at all: about 8 percent where the hazard is
  // HIGH, otherwise about 15.
  const trained = employees.filter(() => chance.chance(hazardOf(site.company) === 'HIGH' ? 0.92 : 0.85))
  for (let start = 0; start < trained.length; start += size) {
    const share = start / trained.length
    // Groups of 22 are spread from 350 days ago towards today. With 100 trained employees they
    // start at 0, 22, 44, 66 and 88, which gives 350, 275, 200, 126 and 51 days. The share stays
    // below 1, so the result is at least 10, and no certificate has yet reached its 365 days.
    const days = Math.round(350 - share * 340)
    addSession(samples, site, catalogue, catalogue.courses[0]!, days, trained.slice(start, start + size))
  }
  for (const [company, course, days] of extras) {
    if (company !== site.company.key) continue
    // Aims at about 30 attendees in a larger company, whatever its size: with 120 employees each
    // has a chance of 0.25.
    const group = employees.filter(() => chance.chance(30 / employees.length))
    addSession(samples, site, catalogue, catalogue.courses[course]!, days, group)
  }
}

export default defineArea({
  seeds: {
    training: {
      fill({ samples, sites }) {
        const specs = addTrainingSpecs(samples, sites[0])
        for (const site of sites) addTrainings(samples, site, specs)
      },
    },
  },
})
