/*
 * Runs a job through a fixed chain of tasks, one step after another. startProcess gives the job a
 * process id and opens step 0; a completed task then goes to advanceProcess, which finds the job
 * by that id and opens the next step until the list ends. Process and task ids are derived from
 * the job's id and the step number, so that building the same step twice yields the same id. The
 * existence check in advanceProcess relies on this.
 */
import type { Reference } from '../../context.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { day } from '../../seed/random.ts'

export interface Task extends StoredRecord {
  name: string
  state: 'Open' | 'Completed'
  companyRef?: Reference
  assigneeRefs?: Reference[]
  dueDate?: number
  processInstanceId?: string
  /** The task's place among the steps of its process. */
  step?: number
}

/** A process belongs to a job, which names it in its properties. */
export interface ProcessJob extends StoredRecord {
  companyRef?: Reference
  jobOwningEntity?: Reference
  eventContractRef?: Reference
  jobAssignments?: { userRef?: Reference; defaultAssignment?: boolean }[]
  properties?: { processInstanceId?: string }
}

type Step = [name: string, description: string, daysAllowed: number, taskFormKey?: string]

/**
 * The position is the step number that tasks store, so inserting or reordering entries changes
 * what follows a task that is already open.
 */
const safetySteps: Step[] = [
  [
    'İşveren ile tanışma toplantısı',
    'Hizmet kapsamını ve ziyaret günlerini işveren vekiliyle kararlaştırın.',
    7,
  ],
  ['İşyeri krokisinin temini', 'Güncel yerleşim planını işverenden alıp göreve ekleyin.', 14, 'DOC.SKETCH'],
  [
    'Risk değerlendirme ekibinin kurulması',
    'Ekip üyelerini belirleyip görevlendirme yazılarını imzalatın.',
    21,
  ],
  [
    'Yıllık çalışma planının hazırlanması',
    'Planı işyeri hekimiyle birlikte hazırlayıp işverene onaylatın.',
    30,
  ],
  ['İç yönergenin yayımlanması', 'Onaylanan iç yönergeyi göreve ekleyin.', 30, 'DOC.DIRECTIVE'],
  ['Ziyaret takviminin hazırlanması', 'Yılın ziyaretlerini takvimde planlayın.', 14, 'COMPAGENDA'],
]
const healthSteps: Step[] = [
  ['Sağlık biriminin incelenmesi', 'Muayene odasını ve ilk yardım donanımını yerinde kontrol edin.', 7],
  [
    'Özel politika gerektiren grupların belirlenmesi',
    'Genç, yaşlı, engelli ve gebe çalışanları listeleyin.',
    14,
  ],
  ['Periyodik muayene takviminin hazırlanması', 'Takvimi tehlike sınıfına göre hazırlayın.', 21],
  [
    'Hijyen denetim raporunun hazırlanması',
    'Yemekhane ve soyunma odalarının raporunu ekleyin.',
    30,
    'DOC.HYGIENE_REPORT',
  ],
]

export const processIdOf = (job: ProcessJob): string | undefined => job.properties?.processInstanceId
/**
 * A job without a contract reference gets the safety steps too. The health list has four entries,
 * so step 4 ends that process, while the safety list runs up to step 5.
 */
const stepsOf = (job: ProcessJob) => (job.eventContractRef?._id.startsWith('ISS') ? healthSteps : safetySteps)

/** The task of a step; nothing after the last one. */
export function taskOfStep(job: ProcessJob, step: number, time: number): Task | undefined {
  const definition = stepsOf(job)[step]
  if (!definition) return undefined
  const [name, description, daysAllowed, taskFormKey] = definition
  const { jobAssignments = [], jobOwningEntity: owner, eventContractRef } = job
  // Without a default assignment the first one counts; a job with none gets a task with an empty
  // assignee list.
  const assignee = (jobAssignments.find((one) => one.defaultAssignment) ?? jobAssignments[0])?.userRef
  // `time` is the moment the step opens, and the deadline counts from it: with 14 days allowed,
  // the task is due at `time + 14 * day`.
  return {
    _id: namedRecordId(`task ${processIdOf(job)} ${step}`),
    _class: '.SimpleTask',
    ownerId: job.ownerId,
    name,
    description,
    taskFormKey,
    step,
    state: 'Open',
    processInstanceId: processIdOf(job),
    processDefinitionId: eventContractRef?._id,
    processDefinitionRef: {
      ...eventContractRef,
      type: 'com.halvestor.tulan.model.simpletask.SimpleProcessDefinition',
    },
    companyRef: job.companyRef,
    ...(/department/i.test(owner?.type ?? '') && { departmentId: owner?._id, departmentName: owner?.name }),
    assigneeRefs: assignee?._id ? [assignee] : [],
    createdByRef: job.createdByRef,
    creationDate: time,
    startTime: time,
    dueDate: time + daysAllowed * day,
  }
}

export const withProcess = (job: ProcessJob): ProcessJob => ({
  ...job,
  properties: { ...job.properties, processInstanceId: namedRecordId(`process ${job._id}`) },
})

/** Opens the first task of a job that has no process yet. */
export function startProcess(store: Store, job: ProcessJob): ProcessJob {
  // A second start would put step 0 under the same id and reset a first task that may already be
  // completed.
  if (processIdOf(job)) return job
  const started = withProcess(job)
  store.put('simple-task', taskOfStep(started, 0, Date.now())!)
  return store.put('job', started)
}

/** Opens the task after this one, unless that happened when it was completed before. */
export function advanceProcess(store: Store, { processInstanceId, step = 0 }: Task): void {
  // Tasks outside a process, and those whose job has been removed, find no job here and open
  // nothing.
  const job =
    processInstanceId && store.all<ProcessJob>('job').find((one) => processIdOf(one) === processInstanceId)
  const next = job && taskOfStep(job, step + 1, Date.now())
  // When a reopened task is completed again, the next step may already be done; the check keeps it
  // from being reset to Open.
  if (next && !store.get('simple-task', next._id)) store.put('simple-task', next)
}
