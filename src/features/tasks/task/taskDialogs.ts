/*
 * Lets the user change a task's assignee or due date in a form dialog. Each function hands the
 * dialog's field a fresh `entry` to fill, sends the choice through `taskService`, and changes the
 * given task in place only after the server has confirmed it.
 */
import { reactive } from 'vue'
import { type EntityReference, openForm, t } from '@/framework/anyScreen'
import { attempt } from '@/ui/attempt'
import AssigneeField from './AssigneeField.vue'
import DueDateField from './DueDateField.vue'
import type { SimpleTask } from './task'
import { taskService } from './taskService'

export async function reassignTask(task: SimpleTask): Promise<void> {
  const entry = reactive<{ newAssignee?: EntityReference }>({})
  const isChosen = await openForm({
    title: t('task.REASSIGN_TASK'),
    saveLabel: t('task.ASSIGN_TASK'),
    body: AssigneeField,
    props: { entry },
    // The assertion on `entry.newAssignee` below relies on this check.
    onSave: () => !!entry.newAssignee,
  })
  if (!isChosen) return
  const user = entry.newAssignee!
  await attempt(async () => {
    // An empty answer gives false and leaves the task untouched. The three fields change together,
    // because `isAssignee` reads only `assigneeRefs`.
    if (await taskService.reassign(task._id, user._id))
      Object.assign(task, { assignee: user._id, assigned: user._id, assigneeRefs: [user] })
  })
}

export async function editDueDate(task: SimpleTask): Promise<void> {
  const entry = reactive<{ newDueDate?: number }>({})
  const isChosen = await openForm({
    title: t('task.CHANGE_TASKS_DUE_DATE'),
    saveLabel: t('task.SET_DUE_DATE'),
    body: DueDateField,
    props: { entry },
    // A date of 0 counts as not chosen, too.
    onSave: () => !!entry.newDueDate,
  })
  if (!isChosen) return
  await attempt(async () => {
    if (await taskService.setDueDate(task._id, entry.newDueDate!)) task.dueDate = entry.newDueDate
  })
}
