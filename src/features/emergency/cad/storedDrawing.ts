/** A drawing may be given as its text or as what the text says. */
export const textOfDrawing = (drawing: string | object = ''): string =>
  typeof drawing === 'string' ? drawing : JSON.stringify(drawing)

export const isBlankDrawing = (text: string): boolean => ['', '{}'].includes(text.trim())

const contentOf = (text: string): string =>
  JSON.stringify({ ...JSON.parse(text), metadata: undefined, version: undefined })

/** When and with what they were written makes no difference. */
export function drawsTheSame(one: string, other: string): boolean {
  try {
    return contentOf(one) === contentOf(other)
  } catch {
    return false
  }
}
