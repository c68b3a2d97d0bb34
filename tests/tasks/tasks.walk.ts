/*
 * Supplies the parameters with which a walk through the pages opens those of tasks. Each hint
 * looks up the first task of a process in the state it needs. The wizard hints also write a form
 * key into the stored task before they return its id, so asking for parameters changes the data.
 */
import { defineWalkHints, type Samples, type WalkHint } from '../walk/hints.ts'

interface Task {
  _id: string
  processInstanceId: string
  companyRef: { _id: string }
}

const firstTask = async ({ first }: Samples, state: string) =>
  (await first<Task>('simple-task', { state, step: 0 }))!

/**
 * Several hints can get the same open task and overwrite each other's form key, so the page must
 * be opened before the next hint runs.
 */
const withForm = (taskFormKey: string): WalkHint => ({
  async params(samples) {
    const task = await firstTask(samples, 'Open')
    samples.store.put('simple-task', { ...samples.store.get('simple-task', task._id)!, taskFormKey })
    return { taskId: task._id, action: null }
  },
})

const formKeys = [
  'DOC',
  'DOC.SKETCH',
  'DOC.DIRECTIVE',
  'DOC.HYGIENE_REPORT',
  'DOFCRE',
  'DOFCRE.SAHDEN',
  'CONTRACTCR',
  'COMPAGENDA',
  'DELETEENTITY',
  'SIMPLETASK',
]
const completed = async (samples: Samples) => ({
  taskId: (await firstTask(samples, 'Completed'))._id,
  action: null,
})

export default defineWalkHints({
  task: { params: completed, leadsTo: 'task.view' },
  'task.view': { params: completed },
  ...Object.fromEntries(formKeys.map((key) => [`task.wizard.${key}`, withForm(key)])),
  'task.wizard.form': withForm('UNKNOWN'),
  'task.wizard.resources': withForm('SIMPLETASK'),
  'task.wizard.preventives': withForm('SIMPLETASK'),
  'task.wizard.complete': withForm('SIMPLETASK'),
  'company.processes.select': {
    async params(samples) {
      const { companyRef, processInstanceId } = await firstTask(samples, 'Open')
      return { companyId: companyRef._id, processInstanceId }
    },
  },
})
