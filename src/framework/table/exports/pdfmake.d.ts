declare module 'pdfmake/build/pdfmake' {
  interface Font {
    normal: string
    bold: string
  }
  interface Style {
    fontSize?: number
    bold?: boolean
    color?: string
    alignment?: 'left' | 'center' | 'right'
    /** Left, top, right, bottom. */
    margin?: [number, number, number, number]
  }
  type Content =
    | string
    | (Style & { text: string })
    | {
        table: { headerRows: number; dontBreakRows: boolean; widths: string[]; body: Content[][] }
        layout: string
      }

  interface Definition {
    content: Content[]
    info?: { title: string }
    pageSize: 'A4'
    pageOrientation: 'portrait' | 'landscape'
    pageMargins: [number, number, number, number]
    defaultStyle: Style & { font: string }
    footer(page: number, pages: number): Content
  }

  const pdfMake: {
    setFonts(fonts: Record<string, Font>): void
    setUrlAccessPolicy(isAllowed: (url: string) => boolean): void
    createPdf(definition: Definition): { getBlob(): Promise<Blob> }
  }
  export default pdfMake
}
