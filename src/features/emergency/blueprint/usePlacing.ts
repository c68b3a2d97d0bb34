/*
 * Offers two ways from the palette to the drawing. `choose` hands an entry to the placement
 * service, which waits for a click. Dragging goes through `onDrag`, `onDragOver` and `onDrop`, and
 * the last of these adds the object where the pointer is. Both do nothing until the engine is
 * ready.
 */
import { ref, type ShallowRef } from 'vue'
import { canvasPlacementService } from '../cad/canvasPlacementService'
import type { DrawingCanvasWrapper } from '../drawing/DrawingCanvasWrapper'
import { addObject } from '../drawing/placedObjects'
import type { Palette, PaletteEntry } from './blueprint'
import { sourceOf } from './palette'

interface Dragged {
  id: string
  category: string
}

/**
 * Missing data becomes '', which `JSON.parse` refuses, so it ends as {} like any other unreadable
 * text. `Object` turns a parsed null into {} too, so the caller can destructure the result.
 */
function draggedIn(event: DragEvent): Partial<Dragged> {
  try {
    return Object(JSON.parse(event.dataTransfer?.getData('text/json') ?? '')) as Partial<Dragged>
  } catch {
    return {}
  }
}

/** Brings what the palette offers onto the drawing. */
export function usePlacing(
  wrapper: Readonly<ShallowRef<DrawingCanvasWrapper | undefined>>,
  palette: () => Palette,
) {
  const activeCategory = ref('structure')
  const container = () => wrapper.value?.canvas?.wrapperEl
  const isOver = (event: DragEvent) => !!container()?.contains(event.target as Node)
  const mark = (name: 'drop-active' | 'drag-over', isOn: boolean) => container()?.classList.toggle(name, isOn)

  return {
    activeCategory,

    /** The user says with the next click on the drawing where it goes. */
    choose(entry: PaletteEntry): void {
      const engine = wrapper.value
      if (!engine?.isReady) return
      // The entry doesn't say which category it is from, so the active one is taken; it must be
      // the one the entry was chosen in.
      canvasPlacementService.addObjectWithPlacement(engine, entry, sourceOf(entry, activeCategory.value))
    },

    onDrag: (isOnItsWay: boolean) => mark('drop-active', isOnItsWay),
    onDragOver(event: DragEvent): void {
      mark('drag-over', isOver(event))
      if (!isOver(event)) return
      // A browser allows a drop only where the dragover event was cancelled.
      event.preventDefault()
      event.dataTransfer!.dropEffect = 'copy'
    },
    onDragLeave: () => mark('drag-over', false),
    onDrop(event: DragEvent): void {
      // Both marks go before the checks, so that a refused drop leaves none behind.
      mark('drag-over', false)
      mark('drop-active', false)
      const engine = wrapper.value
      if (!engine?.isReady || !engine.canvas || !isOver(event)) return
      event.preventDefault()
      // Whatever else is dropped is not ours to load.
      const { id, category = '' } = draggedIn(event)
      // The drag supplies just the two ids; the picture's address comes from the palette. An
      // unknown category or id ends here.
      const entry = palette()[category]?.children.find((one) => one.id === id)
      if (!entry || entry.action === 'upload') return
      const { x: left, y: top } = engine.canvas.getScenePoint(event)
      const picture = entry.src.endsWith('.svg')
        ? { type: 'svg' as const, src: entry.src }
        : { type: 'image' as const, src: entry.srcOrjinal ?? entry.src }
      void addObject(engine, { ...picture, ...sourceOf(entry, category), left, top })
    },
  }
}
