/*
 * Serves the tasks over HTTP, seeds them and filters them by status. Routes that change a task
 * pass taskToChange, which checks the user's right and the expected state, and then `save`, which
 * stores the task and answers with its described form. Completing does more: it carries out a
 * deletion decision, opens the next step of the process and releases waiting preventive actions
 * before the task is saved as completed. The process pages go the other way, from a job to the
 * tasks that carry its process id.
 */
import type { Context } from 'hono'
import { defineArea, type SeedContext } from '../../areas.ts'
import type { Env, Reference, User } from '../../context.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { at, day } from '../../seed/random.ts'
import { decideDeletion } from './deletions.ts'
import {
  advanceProcess,
  processIdOf,
  type ProcessJob,
  type Task,
  taskOfStep,
  withProcess,
} from './processes.ts'

const nearDueDate = 14 * day

const isOpen = ({ state }: Task) => state === 'Open'
/**
 * Without a due date this is NaN, for which the comparisons below are false, so an undated task is
 * neither near nor past due.
 */
const timeLeft = ({ dueDate }: Task) => Number(dueDate) - Date.now()
const statusFilters: Record<string, (task: Task) => boolean> = {
  Open: isOpen,
  // Both ends count: a task due in exactly 14 days is near its due date, one due in 15 isn't.
  OpenWithNearDueDate: (task) => isOpen(task) && timeLeft(task) >= 0 && timeLeft(task) <= nearDueDate,
  OpenWithPastDueDate: (task) => isOpen(task) && timeLeft(task) < 0,
  OpenWithoutDueDate: (task) => isOpen(task) && !task.dueDate,
  Completed: ({ state }) => state === 'Completed',
}

const malformed = () => new Refusal(400, 'MALFORMED_REQUEST')

/** With what a task's page reads beyond the stored fields. */
function described(records: Records, task: Task) {
  const company = records.find('company', task.companyRef?._id ?? '')
  const assignee = task.assigneeRefs?.[0]?._id
  // The added fields go into the answer and not into the store, because `save` puts the plain task
  // first.
  return {
    ...task,
    assignee,
    assigned: assignee,
    createTime: task.creationDate,
    endTime: task.completionDate,
    ...(company && {
      company: { _id: company._id, name: company.name, ownerId: company.ownerId },
      companyId: company._id,
      companyName: company.name,
    }),
  }
}

const processInfo = (records: Records, job: ProcessJob) => ({
  processInstanceId: processIdOf(job),
  processDefinitionName: job.eventContractRef?.name,
  tasks: records
    .query<Task>('simple-task', { processInstanceId: processIdOf(job), sort: { field: 'step' } })
    .map((task) => described(records, task)),
})

/** The task of the address, if the user may change it and it is in this state. */
function taskToChange(c: Context<Env>, state: Task['state']): Task {
  const { records, user } = c.var
  const task = records.get<Task>('simple-task', c.req.param('id')!)
  const isAssignee = task.assigneeRefs?.some(({ _id }) => _id === user._id)
  // The assignee and holders of TASK_ALL pass without the general check for changing a record.
  // Rights are checked before the state, so the 409 is for users who may change the task.
  if (!isAssignee && !records.holds('TASK_ALL')) records.demandChange('simple-task', task, 'modify')
  if (task.state !== state) throw new Refusal(409, 'TASK_STATE_CHANGED')
  return task
}

/**
 * One duty is due within the near limit, one is overdue and one has no date, so that each filter
 * for open tasks has something to find.
 */
const officeDuties: [name: string, dueInDays?: number][] = [
  ['Hizmet sözleşmelerinin yenilenmesi', 9],
  ['Uzman görevlendirmelerinin bakanlığa bildirilmesi', -3],
  ['Ziyaret sürelerinin gözden geçirilmesi'],
]

function fill({ store, samples, sites }: SeedContext): void {
  const jobs = store.all<ProcessJob>('job').map(withProcess)
  store.putAll('job', jobs)
  const tasks = jobs.flatMap((job, index) => {
    // Jobs get three, two or one task in turn. Job 0 has `reached` 2: its steps start 16, 10 and 4
    // days ago, with steps 0 and 1 completed and step 2 open. The six days between starts match
    // the completion date, so a step ends when the next begins.
    const reached = 2 - (index % 3)
    return Array.from({ length: reached + 1 }, (_, step): Task => {
      const start = at(4 + (index % 5) * 5 + (reached - step) * 6, 9)
      const task = taskOfStep(job, step, start)!
      return step < reached ? { ...task, state: 'Completed', completionDate: start + 6 * day } : task
    })
  })
  store.putAll('simple-task', tasks)
  for (const [index, [name, dueInDays]] of officeDuties.entries())
    samples.of('simple-task', sites[index]!, {
      name,
      state: 'Open',
      assigneeRefs: [sites[index]!.administrator],
      dueDate: dueInDays && at(-dueInDays, 17),
      creationDate: at(20 + index),
    })
}

export default defineArea({
  filters: {
    'simple-task': { filter: (wanted, task) => !!statusFilters[String(wanted)]?.(task as Task) },
  },
  seeds: { processes: { fill } },
  routes(app, services) {
    const { store } = services
    const save = (c: Context<Env>, task: Task) =>
      c.json(described(c.var.records, store.put('simple-task', task)))

    app.get('/tulan/simple-task/:id{[0-9a-f]{24}}', (c) =>
      c.json(described(c.var.records, c.var.records.get<Task>('simple-task', c.req.param('id')))),
    )
    app.get('/tulan/simple-task/:id/complete', (c) => {
      const task = taskToChange(c, 'Open')
      return store.together(() => {
        // The decision comes first: if it is missing, the refusal leaves before the next step is
        // opened or the task is saved.
        decideDeletion(services, task)
        advanceProcess(store, task)
        for (const action of store.all('preventive')) {
          const sources = (action.stemmingEntityRefs ?? []) as Reference[]
          if (action.state === 'AwaitingTaskCompletion' && sources.some(({ _id }) => _id === task._id))
            store.put('preventive', { ...action, state: 'Open' })
        }
        return save(c, { ...task, state: 'Completed', completionDate: Date.now() })
      })
    })
    // Clears the completion date but leaves a next step that was already opened; completing the
    // task again doesn't open it twice.
    app.get('/tulan/simple-task/:id/uncomplete', (c) =>
      save(c, { ...taskToChange(c, 'Completed'), state: 'Open', completionDate: undefined }),
    )
    app.put('/tulan/simple-task/:id/reassign', async (c) => {
      const user = store.get<User>('user', String(await c.req.json()))
      const task = taskToChange(c, 'Open')
      // The new assignee must be active and share the task's owner; otherwise the answer is the
      // same as for an unknown user.
      if (!user?.account.active || !user.ownerIds.includes(String(task.ownerId))) throw notFound()
      return save(c, { ...task, assigneeRefs: [referenceTo(user)] })
    })
    app.put('/tulan/simple-task/:id/setDueDate', async (c) => {
      const dueDate: unknown = await c.req.json()
      if (typeof dueDate !== 'number') throw malformed()
      return save(c, { ...taskToChange(c, 'Open'), dueDate })
    })
    app.put('/tulan/simple-task/:id/update-variables', async (c) => {
      const variables = await c.req.json<{ name: string; value: unknown }[]>()
      if (!Array.isArray(variables)) throw malformed()
      const task = taskToChange(c, 'Open')
      // `formContent` has a field of its own and keeps its old value unless sent. The rest is
      // merged over the stored variables: sending `approved` as true leaves `entityId` and the
      // others in place for decideDeletion.
      const { formContent = task.formContent, ...others } = Object.fromEntries(
        variables.map(({ name, value }) => [name, value]),
      )
      return save(c, {
        ...task,
        formContent,
        processVariables: { ...Object(task.processVariables), ...others },
      })
    })

    app.get('/tulan/simple-task/process-instance/:id/process-info', (c) => {
      const { records } = c.var
      const job = records.all<ProcessJob>('job').find((one) => processIdOf(one) === c.req.param('id'))
      if (!job) throw notFound()
      return c.json(processInfo(records, job))
    })
    app.get('/tulan/simple-task/company/:id/process-infos', (c) => {
      const { records } = c.var
      const jobs = records.query<ProcessJob>('job', {
        companyIds: [records.get('company', c.req.param('id'))._id],
      })
      // Jobs that have no process id yet are left out.
      return c.json(jobs.filter(processIdOf).map((job) => processInfo(records, job)))
    })
  },
})
