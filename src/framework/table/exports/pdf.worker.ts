import pdfMake from 'pdfmake/build/pdfmake'
import { answerWith } from './answerWith'
import type { TableContent } from './content'

export interface PdfTask extends TableContent {
  /** Addresses of a font that has the letters of every language. */
  font: { normal: string; bold: string }
}

const mostInPortrait = 5
const mostInUsualSize = 9

function makePdf({ title, headings, rows, font }: PdfTask): Promise<Blob> {
  pdfMake.setFonts({ table: font })
  pdfMake.setUrlAccessPolicy((url) => Object.values(font).includes(url))
  return pdfMake
    .createPdf({
      info: { title },
      pageSize: 'A4',
      pageOrientation: headings.length > mostInPortrait ? 'landscape' : 'portrait',
      pageMargins: [28, 28, 28, 36],
      defaultStyle: { font: 'table', fontSize: headings.length > mostInUsualSize ? 6 : 8 },
      content: [
        { text: title, fontSize: 13, bold: true, margin: [0, 0, 0, 8] },
        {
          layout: 'lightHorizontalLines',
          table: {
            headerRows: 1,
            dontBreakRows: true,
            widths: headings.map(() => 'auto'),
            body: [headings.map((text) => ({ text, bold: true })), ...rows],
          },
        },
      ],
      footer: (page, pages) => ({
        text: `${page} / ${pages}`,
        alignment: 'right',
        color: '#51606e',
        margin: [28, 10, 28, 0],
      }),
    })
    .getBlob()
}

answerWith(makePdf)
