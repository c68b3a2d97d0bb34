/*
 * Draws a task's state, link, completion and dates. `openTone` decides by the due date whether an
 * open task is red, and the state label, the dot beside a link and the completion status all rely
 * on it. Sorting and filtering get plain values instead of dots.
 */
import { isOver } from '@/core/days'
import { dateFormat } from '@/framework/formats'
import { html, isHtml } from '@/ui/html'
import { t } from '@/ui/translate'
import { dateIn, namedLabel } from '../factories'
import { emptyCell, status, statusDot, type Tone } from '../markup'
import { recordLink } from '../recordLinks'
import type { RendererKind } from '../rendererKind'

type Dated = Pick<TaskRow, 'dueDate'>

/** Red is for what is overdue. */
const openTone = ({ dueDate }: Dated = {}): Tone => (dueDate && isOver(dueDate) ? 'error' : 'info')

/**
 * The due date matters for open tasks only: a completed one stays green however late it was, and
 * any other state has no tone.
 */
export function taskTone(state: string, row?: Dated): Tone | undefined {
  if (state === 'Completed') return 'success'
  return state === 'Open' ? openTone(row) : undefined
}

const stateLabel = namedLabel('taskState', { tones: taskTone })

/** What is overdue says so on pointing at its dot, and is found by that word. */
export const taskState: RendererKind<string, Dated> = (value, type, row, binding) => {
  // Past this line there are only open tasks whose due date is over.
  if (type === 'sort' || taskTone(value, row) !== 'error') return stateLabel(value, type, row, binding)
  // Asks for the words alone, because the dot with its overdue text is added below.
  const text = stateLabel(value, 'filter', row, binding)
  const overdue = t('LIST.DATE.PAST_DUE_DATE')
  return type === 'filter' ? `${text} ${overdue}` : html`${statusDot('error', overdue)}${text}`
}

/**
 * A pair in the order of the parameters of `status` and `statusDot`, so that it can be spread into
 * either.
 */
const completion = (isCompleted: boolean, row?: Dated): [Tone, text: string] =>
  isCompleted ? ['success', t('TASK.STATE.COMPLETED')] : [openTone(row), t('TASK.STATE.OPEN')]

interface TaskRow {
  name?: string
  taskName?: string
  title?: string
  state?: string
  dueDate?: number
  endTime?: number
}

const taskLink = recordLink<TaskRow>({
  address: (id) => ['task', id],
  // The first name that isn't empty counts.
  name: ({ name, taskName, title }) => name || taskName || title,
  onlyNamed: true,
})

/** A row whose id is shown is the task itself, and has its state. */
export const task: typeof taskLink = (value, type, row, binding) => {
  const link = taskLink(value, type, row, binding)
  // Plain text can't take a dot, and a value that isn't an id refers to something other than the
  // row, whose state would then be the wrong one.
  if (!isHtml(link) || typeof value !== 'string' || !row.state) return link
  return html`${statusDot(...completion(row.state === 'Completed', row))}${link}`
}

/**
 * Compared after `String()`, so `true`, `1` and `'1'` are all completed.
 */
const completed = ['Completed', '1', 'true']
/**
 * An empty text is open, but null becomes `'null'`, is in neither list and gives the empty cell.
 */
const open = ['Open', '0', 'false', '']

/** Open tasks come first. */
export const taskCompletion: RendererKind<unknown, Dated> = (value, type, row) => {
  const state = String(value)
  const isCompleted = completed.includes(state)
  if (!isCompleted && !open.includes(state)) return emptyCell(type)
  // Sorts as 0 for open and 1 for completed.
  return type === 'sort' ? Number(isCompleted) : status(...completion(isCompleted, row))
}

const date = dateIn(dateFormat)

/** When it was done, or has to be. */
export const taskCompletionDate: RendererKind<unknown, TaskRow> = (value, type, row, binding) => {
  const { state = '', endTime, dueDate } = row
  const dates: Record<string, number | undefined> = { Completed: endTime, Open: dueDate }
  // The value only decides whether a date is shown; the state picks which. A state other than
  // these two has none.
  return date(value ? dates[state] : undefined, type, row, binding)
}
