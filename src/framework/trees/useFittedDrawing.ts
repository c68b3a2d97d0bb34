import { computed, type ComputedRef, onMounted, onScopeDispose, ref, type ShallowRef } from 'vue'
import type { Drawing } from './treeLayout'

/** Letters in a line of a node, from the best to the narrowest that still reads as a sentence. */
const lineLengths = [50, 40, 32, 26, 22, 18]
/** Shrinking a little reads better than still shorter lines. */
const tolerance = 1.08

/** Lays a drawing out with the longest lines that let it fit the width of `frame`, or else with the shortest. */
export function useFittedDrawing<Kind extends Drawing>(
  frame: Readonly<ShallowRef<HTMLElement | null>>,
  layOut: (longestLine: number) => Kind,
): ComputedRef<{ drawing: Kind; longestLine: number }> {
  const room = ref(Infinity)
  const measureRoom = () => void (room.value = frame.value?.clientWidth || room.value)
  // A new layout changes the frame's height, which must not happen within the observer's own call.
  const resizes = new ResizeObserver(() => requestAnimationFrame(measureRoom))
  onMounted(() => {
    measureRoom()
    resizes.observe(frame.value!)
  })
  onScopeDispose(() => resizes.disconnect())

  function fitted([longestLine, ...shorter]: number[]): { drawing: Kind; longestLine: number } {
    const drawing = layOut(longestLine!)
    return drawing.bounds.width > room.value * tolerance && shorter.length
      ? fitted(shorter)
      : { drawing, longestLine: longestLine! }
  }
  return computed(() => fitted(lineLengths))
}
