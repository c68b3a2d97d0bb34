import { nextTick, shallowReactive } from 'vue'
import { keepInView } from '@/ui/keepInView'

/** The parts of a session's form, which open and close. */
export type SessionStep =
  | 'session'
  | 'trainers'
  | 'companies'
  | 'content'
  | 'attendees'
  | 'successfulAttendees'

/** The element that a step of the page is. */
export const stepId = (step: SessionStep): string => `training-${step}`

export type SessionSteps = ReturnType<typeof sessionSteps>

export function sessionSteps() {
  const opened = shallowReactive(new Set<SessionStep>())
  const checks = new Map<SessionStep, () => Promise<boolean>>()
  async function unfold(step: SessionStep): Promise<void> {
    opened.add(step)
    await nextTick()
  }
  return {
    isOpen: (step: SessionStep): boolean => opened.has(step),
    openFirst(): void {
      if (!opened.size) opened.add('session')
    },
    unfold,
    /** Takes the user there too. */
    async open(step: SessionStep): Promise<void> {
      await unfold(step)
      const element = document.getElementById(stepId(step))
      // What is in the step may still be on its way, and the page too short to reach it.
      if (element) keepInView(element)
    },
    close: (step: SessionStep) => void opened.delete(step),
    /** `isComplete` says whether its fields are valid, and shows the first that isn't. */
    register: (step: SessionStep, isComplete: () => Promise<boolean>) => void checks.set(step, isComplete),
    isComplete: async (step: SessionStep): Promise<boolean> => (await checks.get(step)?.()) ?? true,
  }
}
