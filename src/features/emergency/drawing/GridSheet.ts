/*
 * Paints a background, a fine and a coarse set of lines and a border onto the canvas it is given.
 * The constructor draws once, and each later `draw` starts over from the current `options`.
 * Visibility is kept in `options.gridOptions`, which `toggle` changes in place, so other holders
 * of that object see it too.
 */
import type { EngineOptions } from './options'

/** The grid behind the paper. It fills the drawing area and follows neither zoom nor pan. */
export class GridSheet {
  private readonly context: CanvasRenderingContext2D | null

  constructor(
    private readonly options: EngineOptions,
    readonly canvas: HTMLCanvasElement,
  ) {
    this.context = canvas.getContext('2d')
    this.draw()
  }

  draw(): void {
    const { context, canvas, options } = this
    const { visible, colors, lineWidths, size, pixelsPerMM, mainGridMultiplier } = options.gridOptions
    // This comes before the visibility check, so a hidden grid takes over `boundrect` as well.
    // Setting a canvas's width or height wipes it, so painting has to follow.
    Object.assign(canvas, options.boundrect)
    if (!context || !visible) return
    this.fill(colors.background)
    this.drawLines(size * pixelsPerMM, colors.smallGrid, lineWidths.small)
    this.drawLines(mainGridMultiplier * pixelsPerMM, colors.mainGrid, lineWidths.main)
    this.drawBorder(colors.border, lineWidths.border)
  }

  /** Answers whether the grid is shown now. */
  toggle(): boolean {
    const { gridOptions } = this.options
    gridOptions.visible = !gridOptions.visible
    if (gridOptions.visible) this.draw()
    else {
      this.fill('#ffffff')
      this.drawBorder('#333333', 2)
    }
    return gridOptions.visible
  }

  clear(): void {
    this.context?.clearRect(0, 0, this.canvas.width, this.canvas.height)
  }

  private fill(color: string): void {
    this.clear()
    if (!this.context) return
    this.context.fillStyle = color
    this.context.fillRect(0, 0, this.canvas.width, this.canvas.height)
  }

  private drawBorder(color: string, lineWidth: number): void {
    if (!this.context) return
    Object.assign(this.context, { strokeStyle: color, lineWidth })
    // One pixel inwards, a border 2 wide covers pixels 0 to 2 and is not cut off at the edge.
    this.context.strokeRect(1, 1, this.canvas.width - 2, this.canvas.height - 2)
  }

  private drawLines(step: number, color: string, lineWidth: number): void {
    const { context } = this
    const { width, height } = this.canvas
    if (!context) return
    Object.assign(context, { strokeStyle: color, lineWidth })
    context.beginPath()
    for (let x = 0; x <= width; x += step) {
      context.moveTo(x + 0.5, 0)
      context.lineTo(x + 0.5, height)
    }
    for (let y = 0; y <= height; y += step) {
      context.moveTo(0, y + 0.5)
      context.lineTo(width, y + 0.5)
    }
    context.stroke()
  }
}
