import { type Ref, ref } from 'vue'

/**
 * Runs the user's action and never rejects: a failure that the user was told of, or is told of now, is dropped, and
 * any other is logged.
 *
 * @example
 * <v-btn @click="attempt(screen.save)" />
 */
export async function attempt(action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (failure) {
    const known = Object(failure) as { _ignorable?: boolean; tell?(): void }
    if (!known._ignorable) console.error(failure)
    known.tell?.()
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
