import { ref } from 'vue'
import { attempt } from '@/ui/attempt'
import type { EntityDetail } from './entityDetail'

/**
 * For what a choice reads and writes into the form: a save waits until that is done, whether it succeeds or not.
 *
 * @example
 * const holdSave = useSaveHold(screen)
 * // <html-form-element v-model="record.employeeRef" kind="personRelatedSelect" @change="holdSave(takeDepartment)" />
 */
export function useSaveHold(
  screen: Pick<EntityDetail, 'needs'>,
): (action: () => Promise<unknown>) => Promise<void> {
  const running = ref(0)
  screen.needs({
    get isLoading() {
      return running.value > 0
    },
    hasFailed: false,
    isRefused: false,
    reload: async () => {},
  })
  return async (action) => {
    running.value++
    await attempt(action)
    running.value--
  }
}
