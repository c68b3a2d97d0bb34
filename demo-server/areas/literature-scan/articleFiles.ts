/*
 * Renders a sample article in two forms from the same fields: a full PDF by way of `makePdf`, and
 * an SVG picture of its first page. The PDF leaves line breaking to the layout, while the picture
 * breaks and places its lines by hand.
 */
import { makePdf } from '../documents/makePdf.ts'
import type { SampleArticle } from './articles.ts'

/** The article as its source printed it. */
export const articlePdf = ({ title, pages, resourceName, url }: SampleArticle): Promise<Buffer> =>
  makePdf({
    pageSize: 'A4',
    pageMargins: [64, 72, 64, 64],
    info: { title },
    defaultStyle: { fontSize: 11.5, lineHeight: 1.4 },
    header: { text: resourceName, fontSize: 9, color: '#51606e', margin: [64, 36, 64, 0] },
    footer: (page: number, count: number) => ({
      columns: [url, { text: `${page} / ${count}`, alignment: 'right', width: 48 }],
      fontSize: 8.5,
      color: '#51606e',
      margin: [64, 16, 64, 0],
    }),
    content: pages.map((paragraphs, index) => [
      ...(index ? [] : [{ text: title, fontSize: 18, bold: true, lineHeight: 1.2, margin: [0, 0, 0, 18] }]),
      ...paragraphs.map((text, position) => ({
        text,
        margin: [0, 0, 0, 10],
        pageBreak: index && !position ? 'before' : undefined,
      })),
    ]),
  })

/**
 * One pass over the text, so the ampersand of a fresh `&lt;` isn't escaped again. Quotes stay,
 * which suits text between tags but not an attribute.
 */
const escaped = (text: string) =>
  text.replace(/[&<>]/g, (sign) => ({ '&': '&amp;', '<': '&lt;', '>': '&gt;' })[sign]!)

/** Breaks a text where a line of so many letters is full. */
const linesOf = (text: string, length: number): string[] =>
  text.match(new RegExp(`.{1,${length}}(?:\\s|$)`, 'g')) ?? []

/** The upper part of its first page, as a picture. */
export function articlePicture({ title, pages, resourceName }: SampleArticle): string {
  // The entries with empty text are gaps between blocks.
  const lines = [
    { text: resourceName, size: 13, step: 44 },
    ...linesOf(title, 48).map((text) => ({ text, size: 24, step: 32 })),
    { text: '', size: 15, step: 14 },
    ...pages[0]!.flatMap((text) => [
      ...linesOf(text, 82).map((line) => ({ text: line, size: 15, step: 23 })),
      { text: '', size: 15, step: 10 },
    ]),
  ]
  // Baseline of the last line drawn; the source's name lands at 20 + 44 = 64, the first title line
  // at 96.
  let y = 20
  const drawn = lines.map(({ text, size, step }) => {
    y += step
    return `<text x="56" y="${y}" font-size="${size}">${escaped(text.trim())}</text>`
  })
  // The height is right because `map` has already moved `y` to the last baseline.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="720" height="${y + 48}" font-family="Georgia, serif" fill="#1c252e"><rect width="100%" height="100%" fill="#fff"/>${drawn.join('')}</svg>`
}
