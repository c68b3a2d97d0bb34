export const fontSize = 13

let ruler: CanvasRenderingContext2D | undefined

/** The width of a line of a node's text. */
export function measure(text: string): number {
  if (!ruler) {
    ruler = document.createElement('canvas').getContext('2d')!
    ruler.font = `${fontSize}px ${getComputedStyle(document.body).fontFamily}`
  }
  return ruler.measureText(text).width
}
