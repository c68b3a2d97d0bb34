import { type Ref, ref } from 'vue'

/** Runs an action to its end. A failure that the user knows of needs nothing more. */
export async function attempt(action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (failure) {
    if (!Object(failure)._ignorable) console.error(failure)
  }
}

/** The same for a part of a screen that shows that it is busy. */
export function useAttempt(): {
  isRunning: Readonly<Ref<boolean>>
  run(action: () => unknown): Promise<void>
} {
  const isRunning = ref(false)
  return {
    isRunning,
    async run(action) {
      isRunning.value = true
      await attempt(action)
      isRunning.value = false
    },
  }
}
