import pdfMake, { type Content, type Font } from 'pdfmake/build/pdfmake'
import { answerWith } from './answerWith'
import type { TableContent } from './content'

export interface PdfTask extends TableContent {
  /** Their files: the letters of every language, signs such as arrows, and an empty box. */
  fonts: Record<'letters' | 'signs' | 'boxes', Font>
}

const mostInPortrait = 5
const mostInUsualSize = 9
const margin = 28
/** Free on both sides of each column. */
const gap = 3
/** In em, and rather too much than too little. */
const letterWidth = 0.58
/** In small type a word of so many letters still looks better than in two parts. */
const fewLetters = 10

const sign = /([\u2190-\u21ff\u2600-\u27bf\u{1f300}-\u{1faff}])/u

const longestWord = (text: string) => Math.max(...text.split(/\s/).map((word) => word.length))

/** How large the letters are, and after how many a word may break, for all columns to be on the paper. */
function fit({ headings, rows }: TableContent, width: number) {
  const longest = headings.map((heading, index) =>
    rows.reduce((most, cells) => Math.max(most, longestWord(cells[index]!)), longestWord(heading)),
  )
  const needed = (letters: number) =>
    longest.reduce((sum, length) => sum + Math.min(length, letters), 0) * letterWidth
  const room = width - 2 * gap * headings.length
  const usualSize = headings.length > mostInUsualSize ? 6 : 8
  const fontSize = Math.min(usualSize, room / needed(fewLetters))
  let letters = Math.max(fewLetters, ...longest)
  while (letters > fewLetters && needed(letters) * fontSize > room) letters--
  return { fontSize, letters }
}

const drawSign = (text: string): Content =>
  text === '☐' ? { text: '◻', font: 'boxes' } : { text, font: 'signs' }

function makePdf({ title, headings, rows, fonts }: PdfTask): Promise<Blob> {
  const fontFiles = Object.values(fonts).flatMap(({ normal, bold }) => [normal, bold])
  pdfMake.setFonts(fonts)
  pdfMake.setUrlAccessPolicy((url) => fontFiles.includes(url))
  const isWide = headings.length > mostInPortrait
  const { fontSize, letters } = fit({ title, headings, rows }, (isWide ? 842 : 595) - 2 * margin)
  const restOfWord = new RegExp(`(?<=\\S{${letters - 3}})(\\S+)(?=\\S{3})`)
  const drawWords = (text: string): Content[] =>
    text.split(restOfWord).map((part, index) => (index % 2 ? { text: part, wordBreak: 'break-all' } : part))
  const draw = (text: string): Content[] =>
    text.split(sign).flatMap((part, index) => (index % 2 ? drawSign(part) : drawWords(part)))
  return pdfMake
    .createPdf({
      info: { title },
      pageSize: 'A4',
      pageOrientation: isWide ? 'landscape' : 'portrait',
      pageMargins: [margin, margin, margin, 36],
      defaultStyle: { font: 'letters', fontSize },
      content: [
        { text: draw(title), fontSize: 13, bold: true, margin: [0, 0, 0, 8] },
        {
          layout: {
            vLineWidth: () => 0,
            hLineWidth: (line) => [0, 1][line] ?? 0.3,
            paddingLeft: () => gap,
            paddingRight: () => gap,
          },
          table: {
            headerRows: 1,
            dontBreakRows: true,
            widths: headings.map(() => 'auto'),
            body: [
              headings.map((text) => ({ text: draw(text), bold: true })),
              ...rows.map((cells) => cells.map((text) => ({ text: draw(text) }))),
            ],
          },
        },
      ],
      footer: (page, pages) => ({
        text: `${page} / ${pages}`,
        alignment: 'right',
        color: '#51606e',
        margin: [margin, 10, margin, 0],
      }),
    })
    .getBlob()
}

answerWith(makePdf)
