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

/** How many labels are on an A4 sheet. */
export const labelsPerSheet = ({ widthMm, heightMm }: LabelPreset) => {
  const columns = Math.floor(210 / widthMm)
  const rows = Math.floor(297 / heightMm)
  return { columns, rows, count: columns * rows }
}
