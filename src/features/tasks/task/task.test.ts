/*
 * Checks who may change a task, which form key it gets, and how its completion behaves when the
 * server refuses. The completion tests put spies on the shared `taskService` object, so the real
 * queue and retry logic of `taskCompletion` runs against scripted answers. Each of them sets the
 * spies it depends on.
 */
import { expect, test, vi } from 'vitest'
import { canMutateTask, type SimpleTask, withFormKey } from './task'
import { taskCompletion } from './taskCompletion'
import { taskService } from './taskService'

const taskWith = (fields: object = {}): SimpleTask => ({ _id: 't1', name: 'Plan', state: 'Open', ...fields })
const me = { _id: 'me' }

// The module is checked before the rights, so even TASK_ALL gives nothing without it.
// TASK_MODIFY_CREATEDBY_ALL only widens the SELF right: alone, it refuses even an assignee.
test.each([
  [['TASK_ALL'], {}, true, true],
  [['TASK_ALL'], {}, false, false],
  [['TASK_MODIFY_CREATEDBY_SELF'], {}, true, false],
  [['TASK_MODIFY_CREATEDBY_SELF'], { createdByRef: me }, true, true],
  [['TASK_MODIFY_CREATEDBY_SELF'], { assigneeRefs: [{ _id: 'other' }, me] }, true, true],
  [['TASK_MODIFY_CREATEDBY_SELF', 'TASK_MODIFY_CREATEDBY_ALL'], {}, true, true],
  [['TASK_MODIFY_CREATEDBY_ALL'], { assigneeRefs: [me] }, true, false],
])('with %o, a task with %o and the module %s may be changed: %s', (rights, fields, hasModule, expected) => {
  const user = { ...me, hasPermission: (id: string) => rights.includes(id), isModuleEnabled: () => hasModule }
  expect(canMutateTask(taskWith(fields), user)).toBe(expected)
})

// A key that the task already has wins, and a workflow task gets no default.
test.each([
  [{ _class: '.SimpleTask' }, 'SIMPLETASK'],
  [{ _class: '.SimpleTask', taskFormKey: 'DOC' }, 'DOC'],
  [{ _class: '.WorkflowTask' }, undefined],
])('the form key of %o is %s', (fields, key) => {
  expect(withFormKey(taskWith(fields)).taskFormKey).toBe(key)
})

test('a task is completed only after its form content and variables, each of which is stored once', async () => {
  const sent: string[] = []
  // One answer per call, in order: the content is refused twice and then accepted, the variables
  // are accepted, `complete` is refused once and then accepted.
  const answers = [false, false, true, true, false, true]
  async function answer(call: string): Promise<boolean> {
    sent.push(call)
    if (answers.shift()) return true
    throw Object.assign(new Error('Refused'), { _ignorable: true })
  }
  vi.spyOn(taskService, 'updateVariables').mockImplementation((_id, variables) =>
    answer(variables.map(({ name, value }) => `${name}=${String(value)}`).join()),
  )
  vi.spyOn(taskService, 'complete').mockImplementation(() => answer('complete'))
  // With null, the task's state stays as it is, so the status depends on `complete` alone.
  vi.spyOn(taskService, 'find').mockResolvedValue(null)

  const completion = taskCompletion(taskWith())
  completion.collect({ taskVariables: { name: 'approved', value: false }, taskFormContent: { a: 1 } })
  completion.collect({ taskVariables: [{ name: 'approved', value: true }] })
  for (const status of ['failed', 'failed', 'completed']) {
    await completion.completeTask()
    expect(completion.status).toBe(status)
  }
  const content = 'formContent={"a":1}'
  // Collecting sends the content once, and the first completion sends it again. The second stores
  // content and variables but is refused at `complete`, which is all that the third has left to
  // send.
  expect(sent).toEqual([content, content, content, 'approved=false,approved=true', 'complete', 'complete'])
})

test('what a form has saved is sent again after a refusal, and once', async () => {
  const update = vi.spyOn(taskService, 'updateVariables')
  update.mockReset().mockRejectedValueOnce(Object.assign(new Error('Refused'), { _ignorable: true }))
  const completion = taskCompletion(taskWith())
  // The refused content stays unsent, so the second `keep` sends it again; the third finds it
  // stored and unchanged.
  for (const calls of [1, 2, 2]) {
    completion.keep({ formId: 'f1' })
    await vi.waitFor(() => expect(update).toHaveBeenCalledTimes(calls))
    // Lets the answer settle first, since the next `keep` decides by what is still unsent.
    await new Promise((resolve) => setTimeout(resolve))
  }
})

// The variable is never stored here, so a task that is found completed was completed elsewhere,
// which makes it overtaken.
test.each([
  ['Completed', 'completed', true],
  ['Open', 'failed', false],
])('after a refusal, a task that is stored as %s is shown as %s', async (state, status, isOvertaken) => {
  vi.spyOn(taskService, 'updateVariables').mockRejectedValue(
    Object.assign(new Error('Refused'), { _ignorable: true }),
  )
  vi.spyOn(taskService, 'find').mockResolvedValue(taskWith({ state }))
  const completion = taskCompletion(taskWith())
  completion.collect({ taskVariables: { name: 'approved', value: true } })
  await completion.completeTask()
  expect(completion).toMatchObject({ status, isOvertaken })
})
