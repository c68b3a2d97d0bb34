export interface LabelPreset {
  code: string
  widthMm: number
  heightMm: number
}

/** Sheets of sticky labels. */
export const labelPresets: readonly LabelPreset[] = [
  { code: 'TW-2001', widthMm: 199.6, heightMm: 289.1 },
  { code: 'TW-2002', widthMm: 199.6, heightMm: 143.5 },
  { code: 'TW-2208', widthMm: 105, heightMm: 70 },
  { code: 'TW-2115', widthMm: 70, heightMm: 56 },
  { code: 'TW-2712', widthMm: 105, heightMm: 42.69 },
  { code: 'TW-2014', widthMm: 99.1, heightMm: 38.1 },
  { code: 'TW-2016', widthMm: 99.1, heightMm: 34 },
  { code: 'TW-2024', widthMm: 64, heightMm: 34 },
  { code: 'TW-2321', widthMm: 52.5, heightMm: 21.2 },
]

export const defaultLabelPreset = (entityPath: string): string =>
  entityPath === 'machinery' ? 'TW-2024' : 'TW-2002'

export const findLabelPreset = (code: unknown): LabelPreset | undefined =>
  labelPresets.find((preset) => preset.code === String(code).trim().toUpperCase())

export interface LabelLayout {
  labelWidthMm: number
  labelHeightMm: number
  columns: number
  rows: number
  cellsPerPage: number
  qrSideMm: number
  /** Otherwise the caption is below the code. */
  captionBeside: boolean
}

export interface LabelError {
  errorKey: string
}

const a4 = { width: 210, height: 297 }
/** In millimetres: the margin on each side of a label, and the room that its caption needs. */
export const labelMargin = 3
const captionHeight = 6
const captionWidth = 18
const smallestCode = 0.5

const invalidSize: LabelError = { errorKey: 'FORMS.QR_LABEL.INVALID_SIZE' }

/** Without the traces of binary fractions, which would tip the comparisons of equal lengths. */
const exact = (length: number) => Number(length.toFixed(6))

/**
 * How labels of a size in millimetres fill an A4 sheet, with the largest QR code that leaves room for a caption.
 *
 * @example computeLabelLayout(64, 34) // 3 columns, 8 rows, a code of 28 mm with its caption beside it
 */
export function computeLabelLayout(widthMm: unknown, heightMm: unknown): LabelLayout | LabelError {
  const [width, height] = [Number(widthMm), Number(heightMm)]
  if (![width, height].every((length) => Number.isFinite(length) && length > 0)) return invalidSize
  if (width > a4.width || height > a4.height) return { errorKey: 'FORMS.QR_LABEL.DOES_NOT_FIT_A4' }
  const columns = Math.floor(exact(a4.width / width))
  const rows = Math.floor(exact(a4.height / height))
  const [usableWidth, usableHeight] = [width - 2 * labelMargin, height - 2 * labelMargin]
  const below = exact(Math.min(usableWidth, usableHeight - captionHeight))
  const beside = exact(Math.min(usableHeight, usableWidth - captionWidth))
  const qrSideMm = Math.max(below, beside)
  if (qrSideMm < smallestCode) return invalidSize
  return {
    labelWidthMm: width,
    labelHeightMm: height,
    columns,
    rows,
    cellsPerPage: columns * rows,
    qrSideMm,
    captionBeside: beside > below,
  }
}

export const formatMillimetres = (value: unknown): string =>
  Number.isFinite(value) ? String(Number((value as number).toFixed(2))) : ''

/** What the user has chosen and typed. */
export interface LabelChoice {
  mode?: 'tanex' | 'custom'
  presetCode?: string | null
  widthMm?: number | string
  heightMm?: number | string
}

type SheetParameters = { labelPresetCode: string } | { labelWidthMm: number; labelHeightMm: number }

/** The layout of a choice with the parameters that ask the server for it. */
export function readLabelChoice(
  choice: LabelChoice,
): { parameters: SheetParameters; layout: LabelLayout } | LabelError {
  const preset = choice.mode === 'tanex' ? findLabelPreset(choice.presetCode) : undefined
  if (choice.mode === 'tanex' && !preset) return { errorKey: 'FORMS.QR_LABEL.UNKNOWN_PRESET' }
  const { widthMm, heightMm } = preset ?? choice
  const layout = computeLabelLayout(widthMm, heightMm)
  if ('errorKey' in layout) return layout
  const { labelWidthMm, labelHeightMm } = layout
  return { layout, parameters: preset ? { labelPresetCode: preset.code } : { labelWidthMm, labelHeightMm } }
}
