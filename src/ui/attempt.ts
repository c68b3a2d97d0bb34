import { type Ref, ref } from 'vue'

/**
 * Runs an action and never rejects: a failure that the user was told of is dropped, any other is logged.
 *
 * @example
 * <v-btn @click="attempt(screen.save)" />
 */
export async function attempt(action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (failure) {
    if (!Object(failure)._ignorable) console.error(failure)
  }
}

/** `attempt` with a flag that is true while the action runs. */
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
