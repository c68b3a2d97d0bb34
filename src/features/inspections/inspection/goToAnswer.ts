import { nextTick } from 'vue'
import type { Answer } from './checklist'

const questionOf = (itemId?: string) => document.getElementById(`checklist-item-${itemId}`)

export const rowOf = ({ item }: Answer): HTMLElement | undefined =>
  questionOf(item._id)?.parentElement ?? undefined

/** The questions around it get their real heights only once they are near, so it is centred twice. */
function centre(element?: HTMLElement | null): void {
  const scroll = () => element?.scrollIntoView({ block: 'center' })
  scroll()
  requestAnimationFrame(() => requestAnimationFrame(scroll))
}

/** Brings a question into view, with the focus on what it lacks. */
export async function goToAnswer(answer: Answer): Promise<void> {
  answer.wasReached = true
  await nextTick()
  const row = rowOf(answer)
  const find = (selector: string) => row?.querySelector<HTMLElement>(selector)
  centre(row)
  const control =
    find('.answer__comment textarea[required]:placeholder-shown') ??
    find('.answer__need button') ??
    find('.answer__field :is(input, textarea)')
  control?.focus({ preventScroll: true })
}

/** Shows the question that a link was about. */
export function pointOut(itemId?: string): void {
  const question = questionOf(itemId)
  centre(question)
  question?.classList.add('answer__question--pointed-out')
}
