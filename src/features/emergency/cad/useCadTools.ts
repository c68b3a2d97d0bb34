import { computed, reactive, type ShallowRef, shallowRef } from 'vue'
import { confirm } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import type { DrawingCanvasWrapper } from '../drawing/DrawingCanvasWrapper'
import { exportJPEG } from '../drawing/imageExports'
import { defaultOptions, type DrawingStyle } from '../drawing/options'
import { canvasPlacementService } from './canvasPlacementService'
import { findLineStyle, type LineStyle, type LineStyleCategory } from './lineStyles'

const isBlack = (color?: string) => !color || ['rgb(0,0,0)', '#000000'].includes(color.replaceAll(' ', ''))

/** What the toolbar shows of the drawing, and what its buttons do to it. */
export function useCadTools(
  wrapper: Readonly<ShallowRef<DrawingCanvasWrapper | undefined>>,
  lineStyles: () => readonly LineStyleCategory[],
) {
  const view = reactive({ mode: 'edit', zoom: 100, isReady: false, isSelected: false, hasAnyContent: false })
  /** For what is drawn next, and for what is selected. */
  const drawingOption = reactive<DrawingStyle>(defaultOptions().drawing)
  const chosen = shallowRef<LineStyle>()
  /** What the line button shows while nothing is selected. */
  let styleOfTools: LineStyle | undefined
  const currentLineStyle = computed(() => chosen.value ?? lineStyles()[0]!.types[0]!)
  const readyEngine = () => (wrapper.value?.isReady ? wrapper.value : undefined)

  /** The engine is no part of the page's state: this takes over what has changed in it. */
  function refresh(): void {
    const engine = wrapper.value
    if (!engine) return
    const { isReady, mode, options, lines, shapes, connectionPoints } = engine
    const hasAnyContent = isReady && lines.length + shapes.length + connectionPoints.length > 0
    const zoom = Math.round(options.zoom.initial * 100)
    Object.assign(view, { isReady, mode, zoom, hasAnyContent })
  }

  function syncFromSelection(): void {
    const engine = wrapper.value
    if (!engine) return
    const selected = engine.getSelectedProperties()
    view.isSelected = !!selected
    refresh()
    const { drawing } = engine.options
    if (!selected?.isDrawable) {
      // What is drawn next has the style of the tools, not of what was selected.
      Object.assign(drawingOption, { strokeDashArray: null }, drawing)
      chosen.value = styleOfTools
      return
    }
    Object.assign(drawingOption, {
      stroke: selected.stroke || drawing.stroke || '#000000',
      fill: isBlack(selected.fill) ? drawing.fill || '#ffffff' : selected.fill,
      strokeWidth: selected.strokeWidth || drawing.strokeWidth,
      strokeDashArray:
        selected.strokeDashArray === undefined ? drawing.strokeDashArray : selected.strokeDashArray,
    })
    chosen.value = findLineStyle(lineStyles(), drawingOption)
  }

  /** Changes what is selected in nothing else. */
  function setStyle(change: DrawingStyle, isFor = (_type: string) => true): void {
    const engine = readyEngine()
    if (!engine) return
    Object.assign(drawingOption, change)
    styleOfTools = chosen.value
    const selected = engine.getSelectedProperties()
    // Pictures and symbols keep their look.
    if (selected?.isDrawable && isFor(selected.type)) engine.setPropertiesToSelected(change)
    engine.options.drawing = { ...drawingOption }
    // The brush takes its colour and width when it is taken up.
    if (engine.mode === 'freehand') engine.setMode('freehand')
  }

  function selectLineStyle(style: LineStyle): void {
    const engine = readyEngine()
    if (!engine) return
    chosen.value = style
    const { stroke, strokeWidth, strokeDashArray = null } = style
    // The text that was placed last is still selected: its letters are no lines.
    setStyle({ stroke, strokeWidth, strokeDashArray }, (type) => !type.includes('text'))
    engine.setMode('draw')
  }

  function addTextNote(kind: 'text' | 'postit'): void {
    canvasPlacementService.addTextNote(readyEngine(), kind, t('BLUEPRINT.NOT'), refresh)
  }

  async function clearCanvasWithConfirm(): Promise<void> {
    const engine = readyEngine()
    if (!engine) return
    const isSure = await confirm({
      message: t('BLUEPRINT.CAD.CONFIRM_CLEAR_CANVAS'),
      confirmLabel: t('BLUEPRINT.CAD.TOOLBAR.CLEAR'),
      cancelLabel: t('ACTIONS.CANCEL'),
      confirmStyle: 'danger',
    })
    if (!isSure) return
    engine.clearCanvas()
    refresh()
  }

  function downloadPicture(): void {
    const engine = readyEngine()
    if (engine && !exportJPEG(engine)) myalert('pop-error', t('BLUEPRINT.PRINT_ALERTS.NO_DATA'))
  }

  return reactive({
    view,
    drawingOption,
    currentLineStyle,
    refresh,
    syncFromSelection,
    setStyle,
    selectLineStyle,
    addTextNote,
    clearCanvasWithConfirm,
    downloadPicture,
    setMode: (mode: string) => void wrapper.value?.setMode(mode),
    deleteSelected: () => wrapper.value?.deleteSelected(),
    zoomIn: () => wrapper.value?.zoomIn(),
    zoomOut: () => wrapper.value?.zoomOut(),
    zoomToFit: () => wrapper.value?.zoomToFit(),
  })
}

export type CadTools = ReturnType<typeof useCadTools>
