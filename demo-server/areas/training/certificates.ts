/*
 * Makes certificates from completed trainings, explains what they still lack and prints them.
 * Completing a session writes a training log for each successful attendee and training; the logs
 * then begin a certificate or continue an uncompleted one, depending on the tenant's policy. A
 * certificate keeps references to its logs, and each log one to its session, so the way back from
 * a session to its certificates and from a certificate to its printed texts leads through the
 * logs. The seeds write the same chain of records directly.
 */
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { monthsLater } from '../../dates.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { at, minute } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { printPlan } from '../organisation/planPrint.ts'
import { type CertificateForm, type PrintedCertificate, printCertificates } from './certificatePrint.ts'

/**
 * Used for certificate specs and for training specs alike, as both state their minimum in the same
 * field.
 */
interface CertificateSpec extends StoredRecord {
  trainingType?: string
  renewalMinDurationInMinutes?: number
  minDurationInMinutesCalculator?: { fixedValueInMinutes?: number }
  validityPeriodCalculator?: { fixedValueInMonths?: number }
  requiredTrainingSpecRefs?: Reference[]
}
interface TrainingLog extends StoredRecord {
  specRef?: Reference
  attendeeRef?: Reference
  creatingEntityRef?: Reference
  certificationDate?: number
  durationInMinutes?: number
}
interface Certificate extends StoredRecord {
  employeeRef: Reference
  companyRef?: Reference
  /**
   * Missing on the certificate of a single training, which is recognised by this and by its
   * specRefs.
   */
  certificateSpecRef?: Reference
  specRefs?: Reference[]
  trainingLogRefs?: Reference[]
  certificationDate?: number
  expiryDate?: number
  durationInMilliseconds?: number
  renewal?: boolean
  completed?: boolean
}
export interface CertifiedSession extends StoredRecord {
  companyRefs?: Reference[]
  specRefs?: Reference[]
  /**
   * Keyed by the id of the training spec, with the duration in minutes.
   */
  specDurations?: Record<string, { duration?: number; categoryDurations?: unknown[] }>
  durationInMinutes?: number
  certificationDate?: number
  endDate?: number
  description?: string
  certificateDescription?: string
  forceRenewal?: boolean
  assigneeRefs?: Reference[]
  result?: { successfulEmployeeRefs?: Reference[]; failedEmployeeRefs?: Reference[] }
}

const sumOf = (logs: TrainingLog[]) =>
  logs.reduce((sum, { durationInMinutes = 0 }) => sum + durationInMinutes, 0)

/** The tenant's certificate policy; what it doesn't say is as the client shows it. */
function policyOf(records: Records, ownerId: unknown) {
  const stored = records
    .all('managing-entity-config-strategy')
    .find((one) => one.ownerId === ownerId && String(one._class).endsWith('.TrainingPolicyConfigStrategy'))
  // Without a stored policy the durations are checked, the validity counts from the earliest
  // training and there is one certificate for all. Only an explicit false turns the check off.
  return {
    checks: stored?.durationCheckEnabled !== false,
    countsFromLast: stored?.certificateValidityDateAnchor === 'LAST_TRAINING',
    option: stored?.isgCertificateDisplayOption || 'ISG',
  }
}

/** Trainings of the statutory family lead to one certificate for all, to one for each of them, or to both. */
function certificatesToMake(
  records: Records,
  option: unknown,
): (CertificateSpec & { isOfOneTraining?: true })[] {
  return records.query<CertificateSpec>('custom-certificate-spec', { notPaged: true }).flatMap((spec) => {
    // Only the family 'ISG' is ever split. For a spec that requires two trainings, 'ISG' gives one
    // certificate, 'TRAINING_SPEC' two, and any other option three.
    if (spec.trainingType !== 'ISG' || option === 'ISG') return spec
    // Each copy requires one training and takes over its minimum duration. Without a trainingType
    // it no longer falls under the shorter renewal minimum. The validity period is still that of
    // the certificate it was split from.
    const single = (spec.requiredTrainingSpecRefs ?? []).map((specRef) => ({
      ...spec,
      trainingType: undefined,
      minDurationInMinutesCalculator: records.find<CertificateSpec>('custom-training-spec', specRef._id)
        ?.minDurationInMinutesCalculator,
      requiredTrainingSpecRefs: [specRef],
      isOfOneTraining: true as const,
    }))
    return option === 'TRAINING_SPEC' ? single : [spec, ...single]
  })
}

/** A training also counts as the one of the system that it satisfies. */
function countsAs(records: Records, { specRef }: Pick<TrainingLog, 'specRef'>, required: Reference): boolean {
  if (specRef?._id === required._id) return true
  // Only one step is followed: a training that satisfies another, which in turn satisfies a third,
  // doesn't count as the third.
  const spec = records.find('custom-training-spec', specRef?._id ?? '')
  return (spec?.satisfyingTrainingSpecRef as Reference | undefined)?._id === required._id
}

/**
 * With a minimum of 480 and a renewal minimum of 240, a first certificate needs 480 minutes and a
 * renewal 240. A renewal minimum that is missing or zero falls back to the ordinary one, and no
 * minimum at all means 0.
 */
const requiredMinutes = (spec: CertificateSpec | undefined, isRenewal?: boolean): number =>
  (isRenewal && spec?.trainingType === 'ISG' && spec.renewalMinDurationInMinutes) ||
  (spec?.minDurationInMinutesCalculator?.fixedValueInMinutes ?? 0)

/** What a certificate requires of each training, and which of it is there. */
function trainingsOf(records: Records, spec: CertificateSpec | undefined, logs: TrainingLog[]) {
  return (spec?.requiredTrainingSpecRefs ?? []).map((specRef) => {
    const counted = logs.filter((log) => countsAs(records, log, specRef))
    const training = records.find('custom-training-spec', specRef._id) as CertificateSpec | undefined
    // Of a minimum of 480 minutes, 300 logged ones leave 180 missing; 500 leave 0 rather than a
    // negative number.
    const missing = Math.max(0, requiredMinutes(training) - sumOf(counted))
    // Names the training that was taken in place of the required one, so that the client can show
    // it.
    const other = counted.find((log) => log.specRef?._id !== specRef._id)?.specRef
    // A training without a minimum never lacks minutes, so at least one log is demanded as well.
    // Otherwise it would count as completed before anybody took it.
    return {
      specRef,
      ...(other && { satisfyingSpecRef: other }),
      completed: counted.length > 0 && !missing,
      missingDurationInMinutes: missing,
    }
  })
}

/** Everybody who has passed gets a log of each training; certificates are begun or completed with them. */
export function certify(records: Records, session: CertifiedSession): void {
  const { ownerId, companyRefs, specRefs = [], endDate, result, forceRenewal } = session
  // The date of certification goes before the end of the session, and the present moment is the
  // last resort.
  const date = session.certificationDate ?? endDate ?? Date.now()
  const { checks, countsFromLast, option } = policyOf(records, ownerId)
  const specs = certificatesToMake(records, option)
  const passed = new Set(result?.successfulEmployeeRefs?.map(({ _id }) => _id))
  // Read once before anything is written, so it holds only certificates from before this session.
  const earlier = records
    .all<Certificate>('training-certificate')
    .filter((one) => passed.has(one.employeeRef._id))

  for (const employeeRef of result?.successfulEmployeeRefs ?? []) {
    const added = specRefs.map((specRef) => {
      // A training without a duration of its own gets an equal share of the session's, rounded:
      // 500 minutes over three trainings make 167 each.
      const entry = session.specDurations?.[specRef._id]
      return records.create('training-log', {
        ownerId,
        name: specRef.name,
        companyRefs,
        attendeeRef: employeeRef,
        creatingEntityRef: refTo('training', session),
        specRef,
        certificationDate: date,
        durationInMinutes: entry?.duration ?? Math.round((session.durationInMinutes ?? 0) / specRefs.length),
        specCategoryDurations: entry?.categoryDurations ?? [],
      }) as TrainingLog
    })
    for (const spec of specs) {
      const required = spec.requiredTrainingSpecRefs ?? []
      const isRequired = (log: TrainingLog) => required.some((specRef) => countsAs(records, log, specRef))
      // A certificate that none of the new trainings counts for stays untouched. Past this line
      // there is at least one log, which the earliest and latest dates below depend on: Math.min
      // of nothing would be Infinity.
      if (!added.some(isRequired)) continue
      // The certificate of a single training has no spec to compare, so it is matched by the
      // training it covers, including one that satisfies the required training.
      const isOfThisKind = ({ certificateSpecRef, specRefs: covered }: Certificate) =>
        spec.isOfOneTraining
          ? !certificateSpecRef && covered?.some((specRef) => countsAs(records, { specRef }, required[0]!))
          : certificateSpecRef?._id === spec._id
      const own = earlier.filter((one) => one.employeeRef._id === employeeRef._id && isOfThisKind(one))
      // Only an uncompleted certificate is continued. Completed ones stay as they are, and a
      // further training begins a new one beside them.
      const begun = own.find(({ completed }) => !completed)
      // Earlier logs come first and the new ones last, because printing takes its texts from the
      // session of the last log. Logs that can't be found any more are dropped.
      const logs = [
        ...(begun?.trainingLogRefs ?? []).flatMap(
          ({ _id }) => records.find<TrainingLog>('training-log', _id) ?? [],
        ),
        ...added.filter(isRequired),
      ]
      const dates = logs.map((log) => log.certificationDate ?? date)
      // With trainings in March and in May, the policy 'LAST_TRAINING' dates the certificate to
      // May and any other to March. The expiry date counts from the same day.
      const certificationDate = countsFromLast ? Math.max(...dates) : Math.min(...dates)
      // An earlier completed certificate of the same kind makes this one a renewal, as does the
      // session's forceRenewal. It has to be known before the minutes are compared.
      const renewal = !!forceRenewal || own.some(({ completed }) => completed)
      // Both must hold: enough minutes in total, and each required training with its own minimum.
      // A renewal lowers only the total, not the minimum of a single training.
      const isComplete =
        sumOf(logs) >= requiredMinutes(spec, renewal) &&
        trainingsOf(records, spec, logs).every(({ completed }) => completed)
      // Everything is worked out anew from the full list of logs, so a continued certificate gets
      // new dates, duration and state. Several logs of one training leave a single entry in
      // specRefs. With the policy's check off, the certificate is completed with its first log.
      const fields = {
        ownerId,
        employeeRef,
        companyRef: companyRefs?.[0],
        ...(!spec.isOfOneTraining && { certificateSpecRef: refTo('custom-certificate-spec', spec) }),
        specRefs: [
          ...new Map(logs.flatMap(({ specRef }) => (specRef ? [[specRef._id, specRef]] : []))).values(),
        ],
        certificationDate,
        expiryDate: monthsLater(certificationDate, spec.validityPeriodCalculator?.fixedValueInMonths ?? 12),
        durationInMilliseconds: sumOf(logs) * minute,
        renewal,
        trainingLogRefs: logs.map((log) => refTo('training-log', log)),
        completed: !checks || isComplete,
      }
      // The new fields are spread last and replace the old ones, while the begun certificate keeps
      // its id and whatever else it holds.
      if (begun) records.update('training-certificate', { ...begun, ...fields })
      else records.create('training-certificate', fields)
    }
  }
}

const certificatesOf = (records: Records, sessionId: string): Certificate[] => {
  // A certificate doesn't name its sessions, so they are matched through the logs. One that was
  // built up over two sessions is found for either of them.
  const logs = new Set(
    records
      .all<TrainingLog>('training-log')
      .filter(({ creatingEntityRef }) => creatingEntityRef?._id === sessionId)
      .map(({ _id }) => _id),
  )
  return records
    .all<Certificate>('training-certificate')
    .filter(({ trainingLogRefs = [] }) => trainingLogRefs.some(({ _id }) => logs.has(_id)))
}

function printed(records: Records, certificate: Certificate): PrintedCertificate {
  const { employeeRef, certificateSpecRef, trainingLogRefs = [] } = certificate
  // A certificate may rest on several sessions; trainers, statement and content come from that of
  // its last log. Without a log, or once its session is gone, these stay empty and the rest is
  // still printed.
  const log = records.find<TrainingLog>('training-log', trainingLogRefs.at(-1)?._id ?? '')
  const session = records.find<CertifiedSession>('training', log?.creatingEntityRef?._id ?? '')
  // The certificate is spread first, so its dates, company and uniqueName carry over. If the
  // employee's record isn't found, the reference takes its place; a certificate without a spec is
  // titled with the names of its trainings.
  return {
    ...certificate,
    hasPassed: true,
    employee: records.find('employee', employeeRef._id) ?? employeeRef,
    training: certificateSpecRef?.name ?? certificate.specRefs?.map(({ name }) => name).join(', ') ?? '',
    statement: session?.certificateDescription,
    content: session?.description,
    trainers: session?.assigneeRefs ?? [],
  }
}

/** Those who did not pass get a paper too, unless the form says otherwise. */
const failedIn = (records: Records, session: CertifiedSession): PrintedCertificate[] =>
  (session.result?.failedEmployeeRefs ?? []).map((employeeRef) => ({
    hasPassed: false,
    employee: records.find('employee', employeeRef._id) ?? employeeRef,
    companyRef: session.companyRefs?.[0],
    training: session.specRefs?.map(({ name }) => name).join(', ') ?? '',
    content: session.description,
    trainers: session.assigneeRefs ?? [],
    certificationDate: session.certificationDate ?? session.endDate,
    durationInMilliseconds: (session.durationInMinutes ?? 0) * minute,
  }))

function readJson<Value>(text: string | undefined): Value | null {
  try {
    // Missing text is read as null and leads to the defaults, whereas text that is no JSON is
    // refused. The shape of the value is not checked.
    return JSON.parse(text ?? 'null') as Value | null
  } catch {
    throw new Refusal(400, 'MALFORMED_REQUEST')
  }
}
const formOf = (c: Context<Env>) => readJson<CertificateForm>(c.req.query('certificateFormInfoString'))

export default defineArea({
  seeds: {
    certificateForms: {
      fill({ samples, sites }) {
        samples.add('managing-entity-config-strategy', sites[0], {
          _class: 'com.halvestor.tulan.model.managingentity.config.CertificateFormConfigStrategy',
          certificateFormInfo: {
            certificateTemplateId: 'certificate-classic',
            successfulCertificateHeader: 'CERTIFICATE.PRINT.PASSED',
            failedCertificateHeader: 'CERTIFICATE.PRINT.FAILED',
            showCompanyName: true,
            trainingContentIncluded: true,
            employeeTitleIncluded: true,
            certificateExpireDateIncluded: true,
            certificationDateIncluded: true,
            trainingDurationIncluded: true,
            certificiateIdIncluded: true,
          },
          creationDate: at(690),
        })
      },
    },
    // Its description is fixed by regulation, unlike that of the basic certificate.
    heightCertificates: {
      after: ['training', 'scopedTrainings'],
      // Writes logs and certificates itself instead of calling certify, so neither the tenant's
      // policy nor the minimum duration plays a part.
      fill({ samples, sites }) {
        const training = samples.all('custom-training-spec').find(({ name }) => name === 'Yüksekte çalışma')!
        const specRef = refTo('custom-training-spec', training)
        // Its validity of 24 months has to agree with the expiry date set on the seeded
        // certificates below.
        const spec = samples.add('custom-certificate-spec', sites[0], {
          _class: '.CustomCertificateSpec',
          name: 'Yüksekte çalışma belgesi',
          description: 'Yüksekte çalışacak herkes için zorunludur.',
          shouldOverrideCertDesc: true,
          certificateDescription:
            'Yapı İşlerinde İş Sağlığı ve Güvenliği Yönetmeliği uyarınca yüksekte çalışma eğitimini tamamlamıştır.',
          attendeeScopeDescription: 'Yüksekte çalışanlar',
          minDurationInMinutesCalculator: {
            _class: '.FixedValueMinDurationCalculator',
            fixedValueInMinutes: 480,
          },
          validityPeriodCalculator: { _class: '.FixedValueValidityPeriodCalculator', fixedValueInMonths: 24 },
          necessityStrategy: { _class: '.AlwaysNecessaryNecessityStrategy' },
          requirementStrategy: training.requirementStrategy,
          requiredTrainingSpecRefs: [specRef],
          creationDate: at(600),
        })
        for (const site of sites)
          for (const session of samples.ofSite('training', site) as CertifiedSession[]) {
            const date = Number(session.endDate)
            // Only the first training of a session is looked at, and sessions still open are
            // passed over.
            if (!session.completed || session.specRefs?.[0]?._id !== training._id) continue
            for (const employeeRef of session.result?.successfulEmployeeRefs ?? []) {
              // The log has to exist before the certificate that refers to it. Its
              // creatingEntityRef is what later leads from the session to the certificate.
              const log = samples.of('training-log', site, {
                name: training.name,
                companyRefs: [site.companyRef],
                attendeeRef: employeeRef,
                creatingEntityRef: refTo('training', session),
                specRef,
                certificationDate: date,
                durationInMinutes: session.durationInMinutes,
                specCategoryDurations: [],
                creationDate: date,
              })
              samples.of('training-certificate', site, {
                employeeRef,
                certificateSpecRef: refTo('custom-certificate-spec', spec),
                specRefs: [specRef],
                certificationDate: date,
                expiryDate: monthsLater(date, 24),
                durationInMilliseconds: (session.durationInMinutes ?? 0) * minute,
                trainingLogRefs: [refTo('training-log', log)],
                completed: true,
                creationDate: date,
              })
            }
          }
      },
    },
  },
  routes(app) {
    app.post('/tulan/custom-certificate-spec/all-included-default', (c) =>
      c.json(c.var.records.query('custom-certificate-spec', { notPaged: true })),
    )
    app.post('/tulan/training-certificate/detail', async (c) => {
      const { records } = c.var
      // The certificate comes in the request's body and isn't read from the records; only its spec
      // and logs are. The total is the ordinary minimum, as no renewal is passed on.
      const { certificateSpecRef, trainingLogRefs = [] } = await c.req.json<Certificate>()
      const spec = records.get<CertificateSpec>('custom-certificate-spec', certificateSpecRef?._id ?? '')
      const logs = trainingLogRefs.flatMap(({ _id }) => records.find<TrainingLog>('training-log', _id) ?? [])
      return c.json({
        requiredDurationInMinutes: requiredMinutes(spec),
        specDurationDetails: trainingsOf(records, spec, logs),
      })
    })

    app.get('/tulan/training/certificate/exist-for-session/:id', (c) =>
      c.json(certificatesOf(c.var.records, c.req.param('id')).length > 0),
    )
    app.get('/tulan/training/certificate/for-session/:id/:employeeId?', (c) => {
      const { records } = c.var
      const { id, employeeId } = c.req.param()
      const form = formOf(c)
      const session = records.get<CertifiedSession>('training', id)
      // Certificates come first, then the papers of those who failed, which are made up on the
      // spot and stored nowhere.
      const papers = [
        ...certificatesOf(records, id).map((certificate) => printed(records, certificate)),
        ...(form?.onlySuccessful ? [] : failedIn(records, session)),
      ]
      // If the employee asked for has no paper, the list is empty and printing answers as not
      // found.
      return printCertificates(
        c,
        papers.filter(({ employee }) => !employeeId || employee._id === employeeId),
        form,
      )
    })
    app.get('/tulan/training/certificate/:id', (c) => {
      const { records } = c.var
      const certificate = records.get<Certificate>('training-certificate', c.req.param('id'))
      return printCertificates(c, [printed(records, certificate)], formOf(c))
    })
    app.get('/tulan/training/print-specified-certificates/', (c) => {
      const { records } = c.var
      const selection = readJson<{ certificateIds?: string[]; certificateFormInfo?: CertificateForm }>(
        c.req.query('certificatesString'),
      )
      // A missing selection and one without ids are answered alike, before any record is read.
      const ids = selection?.certificateIds ?? []
      if (!ids.length) throw notFound()
      // The pages follow the order of the ids sent, and an id sent twice is printed twice.
      const papers = ids.map((id) => printed(records, records.get<Certificate>('training-certificate', id)))
      return printCertificates(c, papers, selection?.certificateFormInfo)
    })

    app.get('/tulan/training/training-table/pdf/:company/:year', (c) => {
      const { records } = c.var
      const { company, year } = c.req.param()
      // The query is limited to the company and not to the year, which is only handed on to
      // printPlan. Sessions without a title appear under their name, and all rows share one
      // unnamed group.
      return printPlan(c, {
        title: { tr: 'Yıllık eğitim planı', en: 'Annual training plan' },
        year,
        company: records.get('company', company),
        rows: records.query('training', { companyIds: [company], notPaged: true }).map((session) => ({
          group: '',
          name: String(session.title ?? session.name),
          assigneeRefs: session.assigneeRefs as Reference[],
          dates: [{ dueDate: Number(session.dueDate), completed: !!session.completed, hasTime: true }],
        })),
      })
    })
  },
})
