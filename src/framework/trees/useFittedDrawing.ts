import { computed, type ComputedRef, onMounted, onScopeDispose, ref, type ShallowRef } from 'vue'
import type { Drawing } from './treeLayout'

/** Letters in a line of a node, from the best to the narrowest that still reads as a sentence. */
const lineLengths = [50, 40, 32, 26, 20]
/** Shrinking a little reads better than still shorter lines. */
const tolerance = 1.08

/**
 * Lays a drawing out in the first way that lets it fit the width of `frame`, with the longest lines that do, or else
 * in the last with the shortest.
 */
export function useFittedDrawing<Kind extends Drawing>(
  frame: Readonly<ShallowRef<HTMLElement | null>>,
  ...ways: ((longestLine: number) => Kind)[]
): ComputedRef<Kind> {
  const room = ref(Infinity)
  const measureRoom = () => void (room.value = frame.value?.clientWidth || room.value)
  // A new layout changes the frame's height, which must not happen within the observer's own call.
  const resizes = new ResizeObserver(() => requestAnimationFrame(measureRoom))
  onMounted(() => {
    measureRoom()
    resizes.observe(frame.value!)
  })
  onScopeDispose(() => resizes.disconnect())

  const tries = ways.flatMap((layOut) => lineLengths.map((longestLine) => () => layOut(longestLine)))
  function firstFitting([layOut, ...others]: typeof tries): Kind {
    const drawing = layOut!()
    return drawing.bounds.width > room.value * tolerance && others.length ? firstFitting(others) : drawing
  }
  return computed(() => firstFitting(tries))
}
