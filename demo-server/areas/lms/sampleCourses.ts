/*
 * Renders two small PDFs, files them with a drawn picture as documents, and stores three courses
 * for the first site: an archived revision, its published successor and a second course left on
 * the defaults. The work happens in addCourses, whose inner helpers share the provider, one
 * creation date and a running item counter. Control goes from pages to files, from file references
 * to items and sections, and from there to addCourse, so every reference exists before something
 * points at it. Videos and the quiz are looked up by name and must already be in the store, hence
 * the seed's place after 'training'.
 */
import * as lms from '../../../src/features/lms/course/lmsItemModel.ts'
import { defineArea, type SeedContext } from '../../areas.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import type { StoredRecord } from '../../records/store.ts'
import { samplePhoto } from '../../seed/drawings.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { makePdf } from '../documents/makePdf.ts'
import { addSampleDocument } from '../documents/resources.ts'
import { derivedFields } from './courses.ts'

/** Title, then the points of one page. */
type Page = [title: string, ...points: string[]]

/**
 * Each entry becomes one PDF page, so the length, 4 here, also serves as the document's page
 * count. Adding an entry changes both.
 */
const handbook: Page[] = [
  [
    'Yangın nasıl başlar?',
    'Yanma için ısı, yakıt ve oksijen bir araya gelir. Birini uzaklaştırın, yangın başlamaz.',
    'Sıcak çalışmadan önce on metre içindeki yanıcıları kaldırın.',
    'Hasarlı kablo ve prizleri kullanmayın, hemen bildirin.',
  ],
  [
    'Yangın sınıfları',
    'A: katı maddeler, örneğin ahşap, kâğıt ve kumaş.',
    'B: yanıcı sıvılar, örneğin boya, tiner ve yakıt.',
    'C: gazlar. Önce vanayı kapatın.',
    'F: kızgın yağlar. Kesinlikle su kullanmayın.',
  ],
  [
    'Söndürücü nasıl kullanılır?',
    'Pimi çekin.',
    'Hortumu alevin dibine yöneltin.',
    'Kolu sıkın ve yandan yana süpürün.',
    'Çıkış her zaman arkanızda olsun.',
  ],
  [
    'Ne zaman bırakmalı?',
    'Söndürücü bittiyse, duman yükseliyorsa ya da alev boyunuzu aştıysa alanı terk edin.',
    'Kapıları kapatın, kilitlemeyin.',
    'Toplanma yerinde ekip sorumlusuna haber verin.',
  ],
]

const evacuation: Page[] = [
  [
    'Tahliye kartı',
    'Alarmı duyunca işi bırakın, makineyi durdurun.',
    'En yakın çıkışı kullanın, asansöre binmeyin.',
    'Toplanma yeri: ana giriş karşısındaki otopark.',
    'Sayım bitmeden ayrılmayın.',
  ],
]

/**
 * A page break goes before each heading but the first, where index 0 is falsy, so no blank sheet
 * leads the document. Keep the points of an entry short enough for one A5 page: pageCount is taken
 * from pages.length and not from the finished PDF.
 */
const pdfOf = (title: string, pages: Page[]): Promise<Buffer> =>
  makePdf({
    pageSize: 'A5',
    pageMargins: [40, 56, 40, 48],
    info: { title },
    defaultStyle: { fontSize: 13, lineHeight: 1.35 },
    header: { text: title, fontSize: 9, color: '#51606e', margin: [40, 24, 40, 0] },
    // A function, because the total is known only once the pages are laid out; the second handbook
    // page reads "2 / 4".
    footer: (page: number, count: number) => ({
      text: `${page} / ${count}`,
      fontSize: 9,
      color: '#51606e',
      alignment: 'right',
      margin: [40, 12, 40, 0],
    }),
    content: pages.map(([heading, ...points], index) => [
      {
        text: heading,
        fontSize: 22,
        bold: true,
        color: '#0b5f73',
        margin: [0, 8, 0, 16],
        pageBreak: index ? 'before' : undefined,
      },
      { ul: points.map((text) => ({ text, margin: [0, 0, 0, 8] })) },
    ]),
  })

const paragraph = (text: string) => ({ type: 'paragraph', data: { text } })

async function addCourses({ store, samples, sites: [provider] }: SeedContext): Promise<void> {
  const creationDate = at(60)
  // Matches the owner as well as the name, so a record of the same name under another owner is not
  // taken. The closing ! promises a hit: a title renamed where the record is seeded must be
  // renamed here too.
  const named = (path: string, name: string): StoredRecord =>
    store.all(path).find((record) => record.name === name && record.ownerId === provider.ownerId)!
  const videoRef = (name: string) => {
    const video = named('video-resource', name)
    return {
      ...refTo('video-resource', video),
      durationInMilliseconds: Number(video.durationInMilliseconds),
    }
  }
  const steps = videoRef('Güvenli çalışmanın beş adımı')
  const quizSpec = refTo('quiz-spec', named('quiz-spec', 'Temel İSG sınavı'))
  // The reference carries a numberOfQuestion of its own, the string '4', beside the number set for
  // the item. The final exam passes 3 and 60, the evacuation checkpoint 1 and 100.
  const quizInfo = (numberOfQuestion: number, requiredScore: number) => ({
    quizSpecRef: { ...quizSpec, numberOfQuestion: '4' },
    numberOfQuestion,
    requiredScore,
  })

  // Item ids follow the order of the calls to item: the three items of the first section take 0 to
  // 2, the four of the second 3 to 6, the exam 7. Arguments are evaluated first, so the two items
  // inside the group take 8 and 9 and the group itself 10. An item inserted early shifts the names
  // behind all later ids.
  let items = 0
  // The given fields are spread last and win over the defaults.
  const item = <Item extends lms.LmsContentItem>(fields: Item): Item => {
    const id = namedRecordId(`course item ${items++}`)
    const { ownerId } = provider
    return { id, _id: id, ownerId, skippable: false, archived: false, creationDate, ...fields }
  }
  // Order is written onto copies, so one item can stand in several sections: the exam is 0 in
  // 'Sınav' and 1 in 'Tahliye'. The id is asked for by title alone, so different sections need
  // different titles.
  const section = (title: string, contentItems: lms.LmsContentItem[], fields: lms.LmsCourseSection = {}) => ({
    sectionId: namedRecordId(`course section ${title}`),
    title,
    contentItems: contentItems.map((one, order) => ({ ...one, order })),
    ...fields,
  })
  // Fields override the defaults, but sections come after them so that the numbered copies win,
  // and a course without sections gets an empty list. derivedFields needs the completed course and
  // is spread over it last.
  const addCourse = (fields: lms.LmsCourse & { creationDate: number }) => {
    const course = {
      state: 'Draft',
      revisionNumber: 1,
      sequentialOnly: true,
      allowResume: true,
      requirementStrategy: { _class: '.CompanyScaleRequiredRequirementStrategy' },
      compiledVideos: [],
      compiledVideoItemIdPool: {},
      ...fields,
      sections: fields.sections?.map((one, order) => ({ ...one, order })) ?? [],
    }
    return samples.add('lms-course', provider, { ...course, ...derivedFields(course) })
  }

  // The id is fixed before the course exists, because the documents name their owner when they are
  // filed. The published revision later takes this same _id, and the two must stay equal.
  const owner = { _id: namedRecordId('course fire'), _class: lms.LmsCourse, ownerId: provider.ownerId }
  const file = (name: string, category: string, mimeType: string, data: Buffer) => {
    const document = addSampleDocument(store, {
      owner: { ...owner, name: 'Yangın güvenliği ve tahliye' },
      name,
      category,
      age: 60,
      file: { mimeType, data },
      companyRef: provider.companyRef,
      createdByRef: provider.administrator,
    })
    return refTo('resource/managed-resource', document)
  }
  // Adds the page count to the stored file's reference; items and the group below repeat that
  // number from the same page arrays.
  const pdf = async (name: string, pages: Page[]): Promise<lms.PdfResourceRef> => ({
    ...file(`${name}.pdf`, 'RC127', 'application/pdf', await pdfOf(name, pages)),
    pageCount: pages.length,
  })
  const fireHandbook = await pdf('Yangın güvenliği el kitabı', handbook)
  const evacuationCard = await pdf('Tahliye kartı', evacuation)
  const picture = file('Yaya yolu ve çıkış.png', 'RC10', 'image/png', samplePhoto(1))

  // Used by both revisions of the fire course, so its items have the same ids in each. The PDF
  // item shows page index 0 alone, the first of the handbook's four pages, while
  // pdfDocumentPageCount still tells the full length.
  const prevention = section(
    'Yangını önlemek',
    [
      item({
        _class: lms.LmsHtmlContentItem,
        content: {
          _class: 'com.halvestor.model.content.editorjs.EditorJsRichContent',
          blocks: [
            { type: 'header', data: { text: 'Neden bu kurs?', level: 2 } },
            paragraph(
              'İş yerinde çıkan yangınların çoğu küçük başlar ve <b>ilk üç dakikada</b> önlenebilir.',
            ),
            paragraph('Kurs boyunca her adımı tamamladığınızda bir sonrakine geçebilirsiniz.'),
          ],
        },
        minViewDurationSec: 5,
      }),
      item({
        _class: lms.LmsPdfRangeItem,
        description: 'Cep boyu el kitabı',
        traineeDirections: 'Her sayfayı sonuna kadar okuyun.',
        pdfResourceRef: fireHandbook,
        pdfPageIndices: [0],
        pdfDocumentPageCount: handbook.length,
        thumbnailResourceRef: null,
        minViewDurationSec: 12,
      }),
      item({
        _class: lms.LmsImageSlideItem,
        description: 'Çıkış yolunu bulun',
        traineeDirections: 'Sarı çizgilerin arası her zaman boş kalmalı.',
        imageResourceRef: picture,
        minViewDurationSec: 5,
      }),
    ],
    { description: 'Yangının nasıl başladığını ve neyin onu durdurduğunu öğrenin.' },
  )
  // Both clips cut the same video; null is allowed for either bound.
  const video = (segmentStartSec: number | null, segmentEndSec: number | null) =>
    item({ _class: lms.LmsVideoItem, videoRef: steps, segmentStartSec, segmentEndSec, minViewDurationSec: 4 })
  // The second clip starts at second 4, where the first one ends, so the attendance prompt between
  // them interrupts the video without skipping or repeating any of it.
  const work = section('Güvenli çalışmak', [
    video(0, 4),
    item({ _class: lms.ClickContinueAttendanceCourseItem, presentWithinSec: 30 }),
    video(4, 10),
    item({
      _class: lms.UserDataCompareUserAttendenceCheckpointCourseItem,
      validationField: 'SURNAME',
      presentWithinSec: 60,
    }),
  ])
  // Kept in a constant because both revisions end with it, once in a section of its own and once
  // after the evacuation group.
  const exam = item({ _class: lms.LmsQuizItem, description: 'Bitirme sınavı', quizInfo: quizInfo(3, 60) })
  // section numbers only its direct items, here the group and the exam. The items inside the group
  // are therefore numbered by the map at the end of their own list.
  const evacuate = section('Tahliye', [
    item({
      _class: lms.LmsItemGroup,
      title: 'Alarm çaldığında',
      description: 'Kartı okuyun, ardından kısa soruyu yanıtlayın.',
      sourcePdfResourceRef: evacuationCard,
      sourcePdfFileName: evacuationCard.name,
      pageCount: evacuation.length,
      items: [
        item({
          _class: lms.LmsPdfRangeItem,
          pdfResourceRef: evacuationCard,
          pdfPageIndices: [0],
          pdfDocumentPageCount: evacuation.length,
          thumbnailResourceRef: null,
          minViewDurationSec: 5,
        }),
        item({
          _class: lms.QuizUserAttendanceCheckpointCourseItem,
          quizInfo: quizInfo(1, 100),
          presentWithinSec: 120,
        }),
      ].map((one, order) => ({ ...one, order })),
    }),
    exam,
  ])

  const name = 'Yangın güvenliği ve tahliye'
  const description =
    'Yangını önlemek, küçük bir yangını söndürmek ve binadan güvenle çıkmak için bilmeniz gerekenler.'
  // Has to be stored first, since the next course points back to its _id. It keeps the default
  // revisionNumber 1 and gets its own creation date in place of the shared one.
  const first = addCourse({
    name,
    description,
    state: 'Published',
    sections: [prevention, work, section('Sınav', [exam])],
    archived: true,
    creationDate: at(90),
  })
  first.archivementInfo = { reason: 'revision' }
  // The successor links to the first revision through originalEntityId and replaces its exam
  // section with the evacuation section. 120_000 ms asks for two minutes of activity.
  addCourse({
    _id: owner._id,
    name,
    description,
    state: 'Published',
    revisionNumber: 2,
    originalEntityId: first._id,
    requiredTotalActiveDurationMs: 120_000,
    sections: [prevention, work, evacuate],
    creationDate,
  })
  // No state is given, so this course stays a 'Draft' at revision 1. Its 60_000 ms are one minute.
  addCourse({
    name: 'Emniyet kemeri kullanımı',
    requiredTotalActiveDurationMs: 60_000,
    sections: [
      section('Kemeri takmak', [
        item({
          _class: lms.LmsVideoItem,
          videoRef: videoRef('Emniyet kemeri nasıl takılır?'),
          minViewDurationSec: 5,
        }),
      ]),
    ],
    creationDate: at(8),
  })
}

export default defineArea({ seeds: { courses: { after: ['training'], fill: addCourses } } })
