/*
 * Follows the window's print events in a ref; to be called within a Vue scope, whose end removes
 * both listeners.
 */
import { onScopeDispose, type Ref, ref } from 'vue'

/** True while the page is being printed. */
export function useOnPaper(): Readonly<Ref<boolean>> {
  const isOnPaper = ref(false)
  const follow = ({ type }: Event) => void (isOnPaper.value = type === 'beforeprint')
  const events = ['beforeprint', 'afterprint']
  for (const name of events) window.addEventListener(name, follow)
  onScopeDispose(() => events.forEach((name) => window.removeEventListener(name, follow)))
  return isOnPaper
}
