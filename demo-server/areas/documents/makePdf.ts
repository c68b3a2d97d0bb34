import { createRequire } from 'node:module'

/** A PDF of what pdfmake calls a document definition; it reads no other files and addresses. */
export function makePdf(definition: object): Promise<Buffer> {
  const require = createRequire(import.meta.url)
  const pdfmake = require('pdfmake')
  const fonts = require('pdfmake/fonts/Roboto.js')
  pdfmake.setFonts(fonts)
  pdfmake.setUrlAccessPolicy(() => false)
  pdfmake.setLocalAccessPolicy((file: string) => Object.values(fonts.Roboto).includes(file))
  return pdfmake.createPdf(definition).getBuffer()
}
