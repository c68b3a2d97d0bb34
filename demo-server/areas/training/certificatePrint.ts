/*
 * Turns certificates into one PDF, a landscape page for each, and answers the request with it. The
 * form decides which facts, headers and names appear, and the user's language decides the labels
 * and the date format. The caller has already gathered the people and trainings; only the tenant,
 * the trainers' certificate numbers and the employer's contact are looked up here. Optional facts
 * pass through as empty values and are dropped when the line is put together.
 */
import type { Context } from 'hono'
import type { Env, Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound } from '../../refusal.ts'
import { makePdf } from '../documents/makePdf.ts'
import { printedDay } from '../documents/printedDay.ts'

/** What the client says of the printed certificates. */
export interface CertificateForm {
  certificateTemplateId?: string
  alternativeManagingEntityName?: string
  showCompanyName?: boolean
  trainerCertificateNumberIncluded?: boolean
  successfulCertificateHeader?: string
  failedCertificateHeader?: string
  trainingContentIncluded?: boolean
  alternativeTrainingContentText?: string
  employeeTitleIncluded?: boolean
  certificateExpireDateIncluded?: boolean
  certificationDateIncluded?: boolean
  trainingDurationIncluded?: boolean
  /**
   * Takes precedence over trainingDurationIncluded: the given text is printed even when that one
   * is off.
   */
  overrideTrainingDuration?: boolean
  trainingDurationOverridenWith?: string
  certificiateIdIncluded?: boolean
  onlySuccessful?: boolean
  showEmployerName?: boolean
  markAsRenewal?: boolean
}

/**
 * Filled both from stored certificates and from a session's failed attendees. The latter have no
 * uniqueName, expiry date or statement, so these stay optional.
 */
export interface PrintedCertificate {
  uniqueName?: string
  hasPassed: boolean
  employee: { _id: string; name?: string; occupation?: unknown }
  companyRef?: Reference
  training: string
  /** What it confirms, in a sentence of the session's. */
  statement?: string
  content?: string
  trainers: Reference[]
  certificationDate?: number
  expiryDate?: number
  durationInMilliseconds?: number
}

/**
 * Both languages need the same keys, because the page is built from either without a check. The
 * locale is for the dates.
 */
const words = {
  tr: {
    locale: 'tr',
    passed: 'Başarı belgesi',
    failed: 'Katılım belgesi',
    issued: 'Düzenlenme tarihi',
    valid: 'Geçerlilik tarihi',
    duration: 'Süre',
    minutes: 'dakika',
    number: 'Belge no',
    trainer: 'Eğitici',
    employer: 'İşveren / vekili',
    renewal: 'Yenileme eğitimi',
  },
  en: {
    locale: 'en-GB',
    passed: 'Certificate of achievement',
    failed: 'Certificate of attendance',
    issued: 'Date of issue',
    valid: 'Valid until',
    duration: 'Duration',
    minutes: 'minutes',
    number: 'Certificate no.',
    trainer: 'Trainer',
    employer: 'Employer or representative',
    renewal: 'Renewal training',
  },
}

/** Of the classic certificate; the plain one has none. */
const frame = (_page: number, { width, height }: { width: number; height: number }) => ({
  canvas: [
    { x: 24, lineWidth: 2 },
    { x: 30, lineWidth: 0.5 },
  ].map(({ x, lineWidth }) => ({
    type: 'rect',
    x,
    y: x,
    w: width - 2 * x,
    h: height - 2 * x,
    lineWidth,
    lineColor: '#0b5f73',
  })),
})

/** A page for each certificate, with what the form asks for. */
export async function printCertificates(
  c: Context<Env>,
  certificates: PrintedCertificate[],
  given: CertificateForm | null | undefined,
): Promise<Response> {
  // Without a certificate there would be a document with no content, so the request is answered as
  // not found.
  if (!certificates.length) throw notFound()
  const { records, user } = c.var
  // 'tr' and 'TR' give Turkish; any other value, even 'tr-TR', gives English.
  const texts = words[user.languageId.toLowerCase() === 'tr' ? 'tr' : 'en']
  const form = given ?? {}
  const dateOf = (date?: number) => date && printedDay(date, texts.locale)
  const tenant = records.find<StoredRecord>('managing-entity', user.ownerIds[0]!)
  const numberOf = ({ _id }: Reference) =>
    (records.find('user', _id)?.properties as { certificateNumber?: string } | undefined)?.certificateNumber
  // A trainer's name and number are joined as 'name · number'. When the form doesn't ask for the
  // number or none is stored, the name stands alone without the dot.
  const trainerText = (trainer: Reference) =>
    [trainer.name, form.trainerCertificateNumberIncluded && numberOf(trainer)].filter(Boolean).join(' · ')

  const pages = certificates.map((certificate, index) => {
    const { employee, companyRef, durationInMilliseconds = 0 } = certificate
    // An empty header in the form falls back to the standard one as well, not only a missing one.
    const header = certificate.hasPassed
      ? form.successfulCertificateHeader || texts.passed
      : form.failedCertificateHeader || texts.failed
    // The stored duration is in milliseconds: 28,800,000 divided by 60,000 prints as 480 minutes.
    const duration = form.overrideTrainingDuration
      ? form.trainingDurationOverridenWith
      : form.trainingDurationIncluded && `${durationInMilliseconds / 60_000} ${texts.minutes}`
    // A fact the form doesn't ask for comes out false and one without a value undefined. Both are
    // left out below together with their label, so no label stands without a value.
    const facts: [string, unknown][] = [
      [texts.issued, form.certificationDateIncluded && dateOf(certificate.certificationDate)],
      [texts.valid, form.certificateExpireDateIncluded && dateOf(certificate.expiryDate)],
      [texts.duration, duration],
      [texts.number, form.certificiateIdIncluded && certificate.uniqueName],
    ]
    // The name printed is that of the contact in the company's record. If the form doesn't ask for
    // it or no contact is stored, the whole column is left out and only the trainers remain.
    const company = form.showEmployerName && records.find('company', companyRef?._id ?? '')
    const employer = company && (company.contact as { nameSurname?: string } | undefined)?.nameSurname
    // The training's own content and the alternative text exclude each other: the latter is
    // printed only while trainingContentIncluded is off.
    return {
      pageBreak: index ? 'before' : undefined,
      alignment: 'center',
      stack: [
        {
          text: form.alternativeManagingEntityName || tenant?.name || '',
          fontSize: 13,
          margin: [0, 56, 0, 36],
        },
        { text: header, fontSize: 28, bold: true },
        { text: form.markAsRenewal ? texts.renewal : ' ', margin: [0, 4, 0, 18] },
        { text: employee.name ?? '', fontSize: 22 },
        form.employeeTitleIncluded && typeof employee.occupation === 'string' ? employee.occupation : ' ',
        form.showCompanyName ? (companyRef?.name ?? '') : ' ',
        { text: certificate.training, fontSize: 15, bold: true, margin: [0, 18, 0, 6] },
        certificate.statement ?? '',
        (form.trainingContentIncluded ? certificate.content : form.alternativeTrainingContentText) ?? '',
        {
          text: facts.flatMap(([name, value]) => (value ? `${name}: ${String(value)}` : [])).join('   '),
          margin: [0, 18, 0, 24],
        },
        {
          columns: [
            `${texts.trainer}\n${certificate.trainers.map(trainerText).join('\n')}`,
            ...(employer ? [`${texts.employer}\n${employer}`] : []),
          ],
        },
      ],
    }
  })
  // Any template but 'certificate-simple' gets the frame, also when none is named. The margins of
  // 40 and 48 keep the text inside its inner line, which runs 30 from the edge.
  const pdf = await makePdf({
    pageSize: 'A4',
    pageOrientation: 'landscape',
    pageMargins: [48, 40, 48, 40],
    defaultStyle: { fontSize: 10 },
    content: pages,
    ...(form.certificateTemplateId !== 'certificate-simple' && { background: frame }),
  })
  return c.body(new Uint8Array(pdf), 200, { 'Content-Type': 'application/pdf' })
}
