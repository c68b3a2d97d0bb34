import type { Canvas, Group } from 'fabric'
import { clock } from '@/ui/clock'
import { dismissToast, myalert, toasts } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import type { PaletteEntry, PlacementSource } from '../blueprint/blueprint'
import type { Place } from '../drawing/connections'
import type { DrawingCanvasWrapper } from '../drawing/DrawingCanvasWrapper'
import { addObject } from '../drawing/placedObjects'

export interface PlacementOptions {
  /** Gets the place on the paper. */
  createObject?(point: Place): unknown
  /** Called once `createObject` is through. */
  onSuccess?(): void
  /** The user has pressed Escape. */
  onCancel?(): void
  /** Empty texts are not shown. */
  infoMessage?: string
  cancelMessage?: string
}

const title = () => t('BLUEPRINT.PLACEMENT.TITLE')

/** Shown for as long as it is of use. */
function showHint(message: string): () => void {
  if (!message) return () => {}
  myalert('pop-info', message, { title: title() })
  const { id } = toasts.at(-1)!
  return () => dismissToast(id)
}

const nothing = () => {}
let endPending = nothing

function initClickPlacement(canvas: Canvas | undefined, options: PlacementOptions): void {
  if (!canvas) return
  const { infoMessage = t('BLUEPRINT.PLACEMENT.CLICK'), cancelMessage = t('BLUEPRINT.PLACEMENT.CANCELLED') } =
    options
  endPending()
  // The tool in use would leave its own mark where the user clicks.
  if (canvas.wrapper && canvas.wrapper.mode !== 'edit') canvas.wrapper.setMode('edit')
  const listening = new AbortController()
  const { signal } = listening
  const hideHint = showHint(infoMessage)
  canvas.defaultCursor = 'crosshair'
  canvas.hoverCursor = 'crosshair'

  function end(): void {
    endPending = nothing
    listening.abort()
    hideHint()
    canvas!.defaultCursor = 'default'
    canvas!.hoverCursor = 'move'
  }
  endPending = end

  async function onPress(event: MouseEvent | TouchEvent): Promise<void> {
    if ('button' in event && event.button) return
    // What lies there is neither selected nor dragged, and no mouse event follows a touch.
    event.stopPropagation()
    event.preventDefault()
    canvas!.upperCanvasEl.focus({ preventScroll: true })
    end()
    try {
      await options.createObject?.(canvas!.getScenePoint(event))
    } catch (failure) {
      return console.warn(failure)
    }
    options.onSuccess?.()
  }

  function onKey({ key }: KeyboardEvent): void {
    if (key !== 'Escape') return
    end()
    if (cancelMessage) myalert('pop-warning', cancelMessage, { title: title() })
    options.onCancel?.()
  }

  const { wrapperEl } = canvas
  wrapperEl.addEventListener('mousedown', onPress, { capture: true, signal })
  wrapperEl.addEventListener('touchstart', onPress, { capture: true, signal })
  document.addEventListener('keydown', onKey, { signal })
}

/** Sizes on a screen, which has 96 dots an inch, are too small to read on the paper. */
export const printScale = ({ options }: DrawingCanvasWrapper): number => options.papper.dpi / 96

/**
 * The user says with one click on the drawing where something goes. Escape or another tool drops it, and so
 * does the next thing that is to be placed.
 */
export const canvasPlacementService = {
  initClickPlacement,

  /** Drops the pending placement, if there is one, without a word. */
  end: (): void => endPending(),

  addTextNote(
    wrapper: DrawingCanvasWrapper | undefined,
    type: 'text' | 'postit',
    text: string,
    onSuccess?: () => void,
  ): void {
    if (!wrapper) return
    const scale = printScale(wrapper)
    const fontSize = wrapper.options.fonts.fontSize * scale
    const size =
      type === 'text' ? { type, fontSize } : { type, fontSize, width: 140 * scale, padding: 15 * scale }
    initClickPlacement(wrapper.canvas, {
      createObject: ({ x, y }) => addObject(wrapper, { ...size, text, left: x, top: y }),
      onSuccess,
      infoMessage: t(type === 'text' ? 'BLUEPRINT.PLACEMENT.TEXT' : 'BLUEPRINT.PLACEMENT.NOTE'),
    })
  },

  insertLegend(
    wrapper: DrawingCanvasWrapper | undefined,
    legend: Group | undefined,
    onInserted?: () => void,
    onSuccess?: () => void,
  ): void {
    if (!wrapper || !legend) return
    const { canvas } = wrapper
    initClickPlacement(canvas, {
      createObject({ x, y }) {
        legend.set({
          ...{ left: x, top: y, originX: 'center', originY: 'center' },
          ...{ visible: true, selectable: true, evented: true, hasControls: true, hasBorders: true },
          ...{ subTargetCheck: true, customType: 'legend', objectId: `legend_${clock.now()}` },
        })
        canvas!.add(legend)
        canvas!.setActiveObject(legend)
        canvas!.requestRenderAll()
      },
      onSuccess() {
        onInserted?.()
        onSuccess?.()
      },
      infoMessage: t('BLUEPRINT.PLACEMENT.LEGEND'),
    })
  },

  addObjectWithPlacement(
    wrapper: DrawingCanvasWrapper | undefined,
    entry: PaletteEntry | undefined,
    source: PlacementSource,
    onSuccess?: () => void,
  ): void {
    if (!wrapper || !entry?.src) return
    const { src, srcOrjinal, name } = entry
    const picture = src.endsWith('.svg')
      ? { type: 'svg' as const, src }
      : { type: 'image' as const, src: srcOrjinal || src }
    initClickPlacement(wrapper.canvas, {
      createObject: ({ x, y }) => addObject(wrapper, { ...source, ...picture, left: x, top: y }),
      onSuccess,
      infoMessage: t('BLUEPRINT.PLACEMENT.SYMBOL', { name }),
    })
  },
}
