/**
 * Types the part of pdfmake that the PDF worker uses. Fonts and the address policy are set on the
 * one shared object first; createPdf then takes a definition whose content can nest, and getBlob
 * gives the file.
 */
declare module 'pdfmake/build/pdfmake' {
  export interface Font {
    normal: string
    bold: string
  }
  interface Style {
    font?: string
    fontSize?: number
    bold?: boolean
    color?: string
    /** Otherwise lines end between words. */
    wordBreak?: 'break-all'
    alignment?: 'left' | 'center' | 'right'
    /** Left, top, right, bottom. */
    margin?: [number, number, number, number]
  }
  export type Content =
    | string
    | (Style & { text: string | Content[] })
    | {
        table: { headerRows: number; dontBreakRows: boolean; widths: string[]; body: Content[][] }
        layout: Record<
          'vLineWidth' | 'hLineWidth' | 'paddingLeft' | 'paddingRight',
          (index: number) => number
        >
      }

  interface Definition {
    content: Content[]
    info?: { title: string }
    pageSize: 'A4'
    pageOrientation: 'portrait' | 'landscape'
    pageMargins: [number, number, number, number]
    defaultStyle: Style
    footer(page: number, pages: number): Content
  }

  const pdfMake: {
    setFonts(fonts: Record<string, Font>): void
    setUrlAccessPolicy(isAllowed: (url: string) => boolean): void
    createPdf(definition: Definition): { getBlob(): Promise<Blob> }
  }
  export default pdfMake
}
