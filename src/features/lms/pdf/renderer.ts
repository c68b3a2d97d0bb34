import { getDocument, type PDFDocumentProxy, PDFWorker } from 'pdfjs-dist/legacy/build/pdf.mjs'
import pictureDecoder from 'pdfjs-dist/wasm/openjpeg_nowasm_fallback.js?url&no-inline'

/** The renderer itself, which loads with the first PDF. Its build for older browsers also runs on older phones. */

/** What it reads only for some documents: symbol fonts, and decoders of scanned pages. */
const files = import.meta.glob<string>(
  [
    '/node_modules/pdfjs-dist/standard_fonts/Foxit{Symbol,Dingbats}.pfb',
    '/node_modules/pdfjs-dist/wasm/{jbig2,openjpeg}.wasm',
  ],
  { eager: true, query: '?url&no-inline', import: 'default' },
)

class BuiltFiles {
  async fetch({ filename }: { filename: string }): Promise<Uint8Array> {
    const path = Object.keys(files).find((path) => path.endsWith(`/${filename}`))
    if (!path) throw new Error(`PDF pages are shown without ${filename}`)
    const answer = await fetch(files[path]!)
    if (!answer.ok) throw new Error(`${filename}: ${answer.status}`)
    return new Uint8Array(await answer.arrayBuffer())
  }
}

// Given by us, it outlives the documents; they would end one of their own.
const worker = new PDFWorker({
  port: new Worker(new URL('./pdfWorker.ts', import.meta.url), { type: 'module' }) as never,
})

/** Opens a document as the signed-in user. Destroying the task also closes the document. */
export const openPdf = (url: string) =>
  getDocument({
    url,
    withCredentials: true,
    worker,
    isEvalSupported: false,
    enableXfa: false,
    useWorkerFetch: false,
    BinaryDataFactory: BuiltFiles,
    // The renderer puts a name of its own behind this address.
    wasmUrl: `${new URL(pictureDecoder, document.baseURI).href}#/`,
  })

export type PdfDocument = PDFDocumentProxy
