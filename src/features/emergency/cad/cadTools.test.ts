/*
 * Runs the CAD tools and the placement service against a real `DrawingCanvasWrapper` on a stubbed
 * canvas. A fresh engine and fresh tools are made before each test and shared through the
 * variables below. Selecting an object feeds the tools through the canvas events that the setup
 * connects, and the tools write back to the selection and to the engine's drawing options. Presses
 * and Escape are sent as DOM events, since the service listens there.
 */
import { Group, IText, Rect } from 'fabric'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import { toasts } from '@/ui/messages/myalert'
import { DrawingCanvasWrapper } from '../drawing/DrawingCanvasWrapper'
import { stubCanvas } from '../drawing/testCanvas'
import { canvasPlacementService } from './canvasPlacementService'
import { lineStylesFor } from './lineStyles'
import { useCadTools } from './useCadTools'

let engine: DrawingCanvasWrapper
let tools: ReturnType<typeof useCadTools>
const styles = lineStylesFor(true)
/**
 * The `!` hides a misspelt key here; it would fail only where the style is used.
 */
const styleOf = (key: string) => styles.flatMap(({ types }) => types).find((style) => style.key === key)!

beforeEach(async () => {
  stubCanvas()
  engine = new DrawingCanvasWrapper({ papper: { canvasElement: document.createElement('canvas') } })
  await engine.ready
  tools = useCadTools(shallowRef(engine), () => styles)
  // All three events are needed: 'selection:cleared' is what brings the tools' own style back when
  // nothing is selected.
  for (const event of ['selection:created', 'selection:updated', 'selection:cleared'] as const)
    engine.canvas!.on(event, tools.syncFromSelection)
  // Vitest runs a returned function after the test. A pending placement listens on the document,
  // so without `end` it would still hear Escape in the next test.
  return () => {
    canvasPlacementService.end()
    engine.dispose()
  }
})

function addRect(style: object): Rect {
  const rect = new Rect({ width: 10, height: 10, ...style })
  engine.addObjectWithLayering(rect)
  return rect
}

test('a line style goes to what is selected and to what is drawn next', () => {
  const rect = addRect({ stroke: '#000000', strokeWidth: 5, strokeDashArray: null })
  engine.canvas!.setActiveObject(rect)
  expect(tools.currentLineStyle.key, 'the first of two that look the same').toBe('WALL_INTERIOR')
  // The rect was given no fill, so it has Fabric's default black, which the tools show as white.
  expect(tools.drawingOption.fill, 'black is taken for none').toBe('#ffffff')

  tools.selectLineStyle(styleOf('WASTEWATER'))
  expect(rect).toMatchObject({ stroke: '#404040', strokeWidth: 6, strokeDashArray: [10, 5] })
  expect(engine.mode).toBe('draw')
  expect(engine.options.drawing).toMatchObject({
    stroke: '#404040',
    strokeWidth: 6,
    strokeDashArray: [10, 5],
  })
  tools.selectLineStyle(styleOf('WALL_EXTERIOR'))
  expect(tools.currentLineStyle.key).toBe('WALL_EXTERIOR')
  // The dashes [10, 5] of the style before have to be replaced by null, not merely left out, or
  // the solid wall would be drawn dashed.
  expect(engine.options.drawing.strokeDashArray).toBeNull()
})

test('the tools show their own style again when nothing is selected, and symbols keep theirs', () => {
  tools.selectLineStyle(styleOf('GAS_LINE'))
  // Choosing a line style has switched the engine to 'draw'; selecting belongs to 'edit'.
  tools.setMode('edit')
  engine.canvas!.setActiveObject(addRect({ stroke: '#123456', strokeWidth: 3 }))
  expect(tools.drawingOption.stroke).toBe('#123456')
  engine.canvas!.discardActiveObject()
  // The selected rect's '#123456' was only on show and has not overwritten the chosen gas line.
  expect([tools.drawingOption.stroke, tools.currentLineStyle.key]).toEqual(['#F5E722', 'GAS_LINE'])

  const symbol = new Group([new Rect({ fill: '#ff0000' })])
  engine.addObjectWithLayering(symbol)
  engine.canvas!.setActiveObject(symbol)
  tools.setStyle({ stroke: '#00ff00' })
  // A group keeps its null stroke although it is selected, while the colour still goes to what is
  // drawn next.
  expect(symbol.stroke).toBeNull()
  expect(engine.options.drawing.stroke).toBe('#00ff00')
})

test('only what was changed is changed, and letters are no lines', () => {
  const text = new IText('Exit', { fill: '#000000', strokeWidth: 0 })
  engine.addObjectWithLayering(text)
  engine.canvas!.setActiveObject(text)
  // Only `stroke` is passed, so the text's fill and its width of 0 must survive. The whole line
  // style further down skips the text, and its width of 6 reaches the drawing options alone.
  tools.setStyle({ stroke: '#ff0000' })
  expect(text).toMatchObject({ fill: '#000000', stroke: '#ff0000', strokeWidth: 0 })
  tools.selectLineStyle(styleOf('WALL_STRUCTURAL'))
  expect(text).toMatchObject({ stroke: '#ff0000', strokeWidth: 0 })
  expect(engine.options.drawing.strokeWidth).toBe(6)
})

/**
 * The event starts at the upper canvas inside `wrapperEl`, so the service's capturing listener
 * gets it before Fabric does. `button` defaults to 0, the main one, which the service accepts.
 */
function press(): void {
  engine.canvas!.upperCanvasEl.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
}
const pressEscape = () => document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))

test('one press places the thing that was chosen last, and nothing below it is touched', async () => {
  const [first, second] = [vi.fn(), vi.fn()]
  const onSuccess = vi.fn()
  const onMouseDown = vi.fn()
  engine.canvas!.on('mouse:down', onMouseDown)
  canvasPlacementService.initClickPlacement(engine.canvas, { createObject: first })
  canvasPlacementService.initClickPlacement(engine.canvas, { createObject: second, onSuccess })
  // Starting the second placement has ended the first and taken its hint away, so one toast is
  // left.
  expect(toasts).toHaveLength(1)
  press()
  press()
  // `onSuccess` runs after an awaited `createObject`, hence not yet when `press` returns.
  await nextTick()
  expect([first, second, onSuccess].map(({ mock }) => mock.calls.length)).toEqual([0, 1, 1])
  expect(onMouseDown, 'the second press is an ordinary one').toHaveBeenCalledTimes(1)
  expect([toasts.length, engine.canvas!.defaultCursor]).toEqual([0, 'default'])
})

test('Escape cancels once, and a failure ends it without success', async () => {
  const createObject = vi.fn(() => Promise.reject(new Error('not loaded')))
  const [onSuccess, onCancel] = [vi.fn(), vi.fn()]
  // Empty texts suppress the toasts; undefined ones would bring the default messages back.
  const options = { createObject, onSuccess, onCancel, infoMessage: '', cancelMessage: '' }
  canvasPlacementService.initClickPlacement(engine.canvas, options)
  pressEscape()
  pressEscape()
  press()
  expect([onCancel.mock.calls.length, createObject.mock.calls.length]).toEqual([1, 0])

  vi.spyOn(console, 'warn').mockImplementation(() => {})
  canvasPlacementService.initClickPlacement(engine.canvas, options)
  press()
  // The warning shows that the rejection was caught; only after it does the missing `onSuccess`
  // prove anything.
  await vi.waitFor(() => expect(console.warn).toHaveBeenCalled())
  expect(onSuccess).not.toHaveBeenCalled()
})
