/*
 * Settles requests to delete a record. Completing a task in tasks.ts hands it to decideDeletion,
 * which ignores tasks of other kinds and reads the decision from the process variable `approved`.
 * An approval removes the record together with the open tasks of its process, and either answer
 * ends in a notification to the person who asked. The seed adds one such request for a stored job
 * and two ordinary tasks.
 */
import { defineArea } from '../../areas.ts'
import type { Reference, Services } from '../../context.ts'
import { Refusal } from '../../refusal.ts'
import { at } from '../../seed/random.ts'
import { notify } from '../notifications/notifications.ts'
import { type ProcessJob, processIdOf, type Task } from './processes.ts'

/** The wish to delete a record, which the task's assignee decides. */
interface DeletionTask extends Task {
  taskFormKey: 'DELETEENTITY'
  processVariables: {
    entityType: keyof typeof paths
    entityId: string
    entityName: string
    /** Who asked for it. */
    startUserId: string
    approved?: unknown
  }
}

/**
 * Maps the entity type of a request to the store path of its record: a CONTRACT is kept under
 * `job`.
 */
const paths = { CONTRACT: 'job', ZONE: 'zone' }

const isDeletion = (task: Task): task is DeletionTask => task.taskFormKey === 'DELETEENTITY'

/** Does what the user has decided, and tells who had asked for it. */
export function decideDeletion(services: Services, task: Task): void {
  if (!isDeletion(task)) return
  const { store } = services
  const { entityType, entityId, entityName, startUserId, approved } = task.processVariables
  // A missing or non-boolean answer is refused before anything is removed, so the task can be
  // completed again once `approved` is set.
  if (typeof approved !== 'boolean') throw new Refusal(409, 'TASK_DECISION_MISSING')
  const record = store.get<ProcessJob>(paths[entityType], entityId)
  // Removal needs both an approval and a record that is still there; the notice below goes out in
  // either case. The process id is tested for being set, since two undefined ids would match and
  // take open tasks that belong to no process.
  if (approved && record) {
    store.remove(paths[entityType], entityId)
    // Nobody can work on what belonged to the process.
    for (const other of store.all<Task>('simple-task'))
      if (processIdOf(record) && other.processInstanceId === processIdOf(record) && other.state === 'Open')
        store.remove('simple-task', other._id)
  }
  notify(services, [startUserId], {
    subject: ['Your request to delete', 'Silme talebiniz'],
    content: approved
      ? [`“${entityName}” has been deleted.`, `“${entityName}” silindi.`]
      : [`“${entityName}” stays: your request was refused.`, `“${entityName}” için talebiniz reddedildi.`],
    companyRef: task.companyRef as Reference | undefined,
  })
}

export default defineArea({
  seeds: {
    taskKinds: {
      after: ['processes'],
      fill({ store, samples, sites: [, , site] }) {
        const job = store
          .all<ProcessJob>('job')
          .findLast((one) => one.companyRef?._id === site!.companyRef._id)!
        const name = job.name as string
        // `at` counts days back, so these tasks were created two days ago and the negative due
        // dates lie ahead.
        const common = { state: 'Open', creationDate: at(2, 10) }
        samples.of('simple-task', site!, {
          ...common,
          name: `Silme talebi: ${job.name as string}`,
          description: 'Sözleşme yenilenmediği için iş kapsamının silinmesi istendi.',
          taskFormKey: 'DELETEENTITY',
          assigneeRefs: [site!.administrator],
          dueDate: at(-5, 17),
          processVariables: {
            entityType: 'CONTRACT',
            entityId: job._id,
            entityName: name,
            startUserId: site!.safety._id,
          },
        })
        samples.of('simple-task', site!, {
          ...common,
          name: 'Yılın kalan ziyaretlerinin planlanması',
          description: 'Aylık hizmet süresini dolduracak ziyaretleri takvime yerleştirin.',
          taskFormKey: 'COMPAGENDA',
          assigneeRefs: [site!.safety],
          dueDate: at(-12, 17),
        })
        samples.of('simple-task', site!, {
          ...common,
          name: 'Ön saha denetimi',
          description: 'Sahayı gezip gördüğünüz eksikleri düzeltici faaliyete dönüştürün.',
          taskFormKey: 'DOFCRE.SAHDEN',
          assigneeRefs: [site!.safety],
          dueDate: at(-7, 17),
        })
      },
    },
  },
})
