/*
 * Tests placing objects and exporting them against a real engine on a stubbed canvas. Each test
 * gets a fresh engine, and what a test needs on the canvas is put there through `addObject` or
 * simulated mouse events. Where a real picture or server would be needed, `toDataURL`, `fetch` and
 * `saveFile` are replaced.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import * as files from '@/ui/files/saveFile'
import { DrawingCanvasWrapper } from './DrawingCanvasWrapper'
import { exportJSON, exportPNG, exportSVG, printCanvas } from './imageExports'
import { type AddRequest, addObject, calculateImageScale } from './placedObjects'
import { stubCanvas } from './testCanvas'

let engine: DrawingCanvasWrapper

// Vitest runs the returned function after each test, so no engine outlives its own.
beforeEach(() => {
  stubCanvas()
  engine = new DrawingCanvasWrapper({ papper: { canvasElement: document.createElement('canvas') } })
  return () => engine.dispose()
})

test.each([
  [[400, 100], true, [0.5, 0.5]],
  [[400, 100], false, [0.5, 2]],
  [[150, 150], true, [1, 1]],
] as const)('a picture of %j pixels, proportions kept: %s', ([width, height], keeps, expected) => {
  expect(calculateImageScale([width, height], [200, 200], keeps)).toEqual(expected)
})

const svg = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 50 20">${content}</svg>`
/**
 * Without a stroke the box measures exactly 50 by 20. Fitted into 100 by 100 the ratios are 2 and
 * 5, and the smaller one is the scale of 2 expected below.
 */
const box = '<rect width="50" height="20" stroke-width="0"/>'

test.each<[string, AddRequest, object]>([
  ['text', { type: 'text', left: 10, top: 20 }, { fill: '#ffffff', stroke: '#000000', strokeWidth: 2 }],
  [
    'note',
    { type: 'postit', left: 10, top: 20 },
    { fill: '#2c2c2c', customType: 'postit', originX: 'center' },
  ],
  [
    'symbol',
    { type: 'svg', svgString: svg(box + box), sourceId: 'F1' },
    { scaleX: 2, scaleY: 2, sourceId: 'F1' },
  ],
  ['text without a place', { type: 'text', left: 0, top: 20 }, { left: 200, top: 20 }],
])('a %s is placed and selected', async (_, request, expected) => {
  // Starting in another mode shows that `addObject` itself switches to `edit`.
  engine.setMode('draw')
  const object = await addObject(engine, request)
  expect(object).toMatchObject(expected)
  expect(engine.mode).toBe('edit')
  expect(engine.shapes).toEqual([object])
  expect(engine.canvas!.getActiveObject()).toBe(object)
})

test('a symbol that cannot be loaded adds nothing', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The body is a valid symbol, so only the status 404 can be the reason for the failure.
  vi.stubGlobal('fetch', async () => new Response(svg(box), { status: 404 }))
  expect(await addObject(engine, { type: 'svg', src: '/gone.svg' })).toBeUndefined()
  expect(await addObject(engine, { type: 'svg', svgString: svg('') })).toBeUndefined()
  expect(engine.canvas!.size()).toBe(0)
})

test('pictures of the drawing are on white, without its points, which come back also after a failure', () => {
  engine.setMode('draw')
  const fire = (event: 'mouse:down' | 'mouse:move', x: number) =>
    engine.canvas!.fire(event, { e: new MouseEvent('mouse'), scenePoint: { x, y: 0 } } as never)
  fire('mouse:down', 0)
  fire('mouse:down', 100)
  fire('mouse:move', 200)
  // Two points, what joins them, and the line not yet finished; the export must drop that last
  // one, which leaves three.
  expect(engine.canvas!.size(), 'with the line that follows the mouse').toBe(4)
  const shown = () => engine.connectionPoints.map(({ canvasObject }) => canvasObject.visible)
  // Runs in the middle of the export, while the points are hidden. The export would catch a failed
  // expectation in here, which then shows as an undefined picture below.
  const render = vi.spyOn(engine.canvas!, 'toDataURL').mockImplementation(() => {
    expect(shown()).toEqual([false, false])
    expect(engine.canvas!.size()).toBe(3)
    return String(engine.canvas!.backgroundColor)
  })
  expect(printCanvas(engine)).toBe('#ffffff')
  vi.spyOn(console, 'error').mockImplementation(() => {})
  render.mockImplementation(() => {
    throw new Error('too large')
  })
  expect(printCanvas(engine)).toBeUndefined()
  expect(shown()).toEqual([true, true])
  expect(engine.canvas!.backgroundColor).toBe('transparent')
})

test('a drawing becomes a file that other programs can open', async () => {
  const saved: File[] = []
  vi.spyOn(files, 'saveFile').mockImplementation((file) => void saved.push(file))
  await addObject(engine, { type: 'text', text: 'Exit' })
  expect(exportSVG(engine)).toMatch(/^<\?xml .*encoding="UTF-8".*Exit/s)
  expect(exportJSON(engine)).toContain('Exit')
  vi.spyOn(engine.canvas!, 'toDataURL').mockReturnValue('data:image/png;base64,AAAA')
  exportPNG(engine)
  expect(saved.map(({ name, type }) => [name, type])).toEqual([
    ['drawing.svg', 'image/svg+xml'],
    ['drawing.json', 'application/json'],
    ['drawing.png', 'image/png'],
  ])
})
