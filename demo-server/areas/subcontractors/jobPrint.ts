/*
 * Lays out subcontractor jobs as printable PDFs, in Turkish or English according to the user's
 * language. contentOf turns one job into a block of facts followed by a table for the people and
 * one for the machines, and both exported functions hand that content with the shared look to
 * makePdf. A single job fills the document by itself, while several are preceded by a list of
 * them. Rights are left to the callers, who pass in jobs they have already fetched.
 */
import { getDocumentStatesForEachEntity } from '../../../src/features/subcontractors/documents/requiredDocuments.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { makePdf } from '../documents/makePdf.ts'
import type { Job } from './jobs.ts'

/**
 * Both languages need the same keys, since textsFor may return either and the code reads them
 * without a fallback. The keys under `states` are the values of a job's jobState.
 */
const words = {
  tr: {
    locale: 'tr',
    jobs: 'Alt işveren işleri',
    firm: 'Firma',
    site: 'Tesis',
    period: 'Başlangıç ve bitiş',
    state: 'Durum',
    approvedBy: 'Onaylayan',
    people: 'Çalışanlar',
    machines: 'Makineler',
    documents: 'Belgeler',
    none: 'Kayıt yok',
    states: {
      AWAITING_FOR_JOB_DEFINITION: 'Belgeler belirlenecek',
      AWAITING_FOR_INITIAL_INPUT: 'Belge bekleniyor',
      AWAITING_APPROVAL: 'Onay bekliyor',
      APPROVED: 'Onaylandı',
      REJECTED: 'Reddedildi',
      IN_PROGRESS: 'Devam ediyor',
      COMPLETED: 'Tamamlandı',
      CANCELED: 'İptal edildi',
      SUSPENDED: 'Durduruldu',
    },
    complete: 'Onaylı',
    open: 'Eksik veya onaysız',
  },
  en: {
    locale: 'en-GB',
    jobs: 'Subcontractor jobs',
    firm: 'Firm',
    site: 'Site',
    period: 'From and to',
    state: 'State',
    approvedBy: 'Approved by',
    people: 'Employees',
    machines: 'Machines',
    documents: 'Documents',
    none: 'None',
    states: {
      AWAITING_FOR_JOB_DEFINITION: 'Documents to be defined',
      AWAITING_FOR_INITIAL_INPUT: 'Awaiting documents',
      AWAITING_APPROVAL: 'Awaiting approval',
      APPROVED: 'Approved',
      REJECTED: 'Rejected',
      IN_PROGRESS: 'In progress',
      COMPLETED: 'Completed',
      CANCELED: 'Cancelled',
      SUSPENDED: 'Suspended',
    },
    complete: 'Approved',
    open: 'Missing or not approved',
  },
}

/**
 * Any language but Turkish gets the English words; the case of the id doesn't matter.
 */
const textsFor = ({ user }: Records) => words[user.languageId.toLowerCase() === 'tr' ? 'tr' : 'en']
type Texts = ReturnType<typeof textsFor>

function table(
  title: string,
  refs: Reference[] = [],
  states: Record<string, string>,
  texts: Texts,
): (object | string)[] {
  const heading = { text: title, style: 'heading' }
  if (!refs.length) return [heading, texts.none]
  // Somebody without an entry in `states` reads as missing or not approved, the same as one whose
  // state is other than APPROVED.
  const rows = refs.map(({ _id, name = '' }) => [
    name,
    states[_id] === 'APPROVED' ? texts.complete : texts.open,
  ])
  return [
    heading,
    {
      layout: 'lightHorizontalLines',
      table: { headerRows: 1, widths: ['*', 160], body: [['', texts.documents], ...rows] },
    },
  ]
}

function contentOf(job: Job, texts: Texts): (object | string)[] {
  // A missing moment prints as a dash. Times are shown in the time zone of the server, as no other
  // is given.
  const date = (moment?: number) =>
    moment ? new Date(moment).toLocaleString(texts.locale, { dateStyle: 'medium', timeStyle: 'short' }) : '-'
  const facts = [
    [texts.firm, job.subcontractorRef?.name],
    [texts.site, job.companyRef?.name],
    [texts.period, `${date(job.startDate)} – ${date(job.dueDate)}`],
    [texts.state, job.jobState && texts.states[job.jobState]],
    [texts.approvedBy, job.approvedByRef?.name],
  ]
  // One call covers people and machines alike; the tables look up their state by id.
  const states = getDocumentStatesForEachEntity(job)
  return [
    { text: [String(job.uniqueName ?? ''), '  ', String(job.name)], style: 'title' },
    ...(job.description ? [{ text: job.description, margin: [0, 0, 0, 6] }] : []),
    {
      layout: 'noBorders',
      table: { widths: [110, '*'], body: facts.map(([name, value]) => [name, value ?? '-']) },
    },
    ...table(texts.people, job.relatedEmployeeRefs, states, texts),
    ...table(texts.machines, job.relatedMachineryRefs, states, texts),
  ]
}

const look = {
  pageMargins: [40, 40, 40, 40],
  defaultStyle: { fontSize: 10 },
  styles: {
    title: { fontSize: 14, bold: true, margin: [0, 0, 0, 8] },
    heading: { bold: true, margin: [0, 12, 0, 4] },
  },
}

/** A job with its people and machines, and whose documents are in order. */
export const printJob = (records: Records, job: Job): Promise<Buffer> =>
  makePdf({ ...look, content: contentOf(job, textsFor(records)) })

/** The same of several jobs, each on a page of its own. */
export function printJobs(records: Records, jobs: Job[]): Promise<Buffer> {
  const texts = textsFor(records)
  // The break comes before each job, so the first one too starts on a new page after the list.
  const pages = jobs.map((job) => ({ stack: contentOf(job, texts), pageBreak: 'before' }))
  const overview = jobs.map(
    (job) => `${String(job.uniqueName ?? '')}  ${job.subcontractorRef?.name}: ${String(job.name)}`,
  )
  return makePdf({ ...look, content: [{ text: texts.jobs, style: 'title' }, { ul: overview }, ...pages] })
}
