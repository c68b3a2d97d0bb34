/** What the code on a box of drugs says. */
export interface BoxCode {
  /** Of the product, without the leading zero that makes it 14 digits. */
  barCodeNumber?: string
  expirationDate?: number
}

type Elements = Partial<Record<string, string>>

/** Ends a field of variable length; some scanners leave it out. */
const separator = '\u001d'
const fixedLengths: Partial<Record<string, number>> = { '01': 14, '11': 6, '13': 6, '15': 6, '17': 6 }
/** Batch and serial number. */
const longestFree = 20

/** "YYMMDD"; day 00 stands for the end of the month. */
function dateOf(text = ''): number | undefined {
  const [year = 0, month = 0, day = 0] = (text.match(/^\d{6}$/) && text.match(/../g))?.map(Number) ?? []
  const date = day ? new Date(2000 + year, month - 1, day) : new Date(2000 + year, month, 0)
  return month >= 1 && month <= 12 && date.getMonth() === month - 1 ? date.getTime() : undefined
}

/** The fields by their numbers; nothing when the text has no such form. */
function elementsOf(text: string, known: Elements = {}): Elements | undefined {
  if (!text) return known
  if (text.startsWith(separator)) return elementsOf(text.slice(1), known)
  const id = text.slice(0, 2)
  const value = text.slice(2)
  if (id in known) return undefined
  const length = fixedLengths[id]
  if (length) {
    const digits = value.slice(0, length)
    const isRight = /^\d+$/.test(digits) && digits.length === length && (length !== 6 || dateOf(digits))
    return isRight ? elementsOf(value.slice(length), { ...known, [id]: digits }) : undefined
  }
  if (id !== '10' && id !== '21') return undefined
  const end = value.indexOf(separator)
  // Where the separator is missing, the field ends where the rest makes sense.
  const ends =
    end >= 0 ? [end] : Array.from({ length: Math.min(value.length, longestFree) }, (_, at) => at + 1)
  const readings = ends
    .map((at): Elements | undefined => elementsOf(value.slice(at), { ...known, [id]: value.slice(0, at) }))
    .filter((reading) => reading !== undefined)
  return readings.find((reading) => reading['17']) ?? readings.at(-1)
}

/**
 * Reads what a scanner types: the square code of drug boxes with product, expiry, batch and serial number, or a
 * plain barcode. Nothing for any other text.
 */
export function readBoxCode(scanned: string): BoxCode | undefined {
  const text = scanned
    .trim()
    .replace(/^\][A-Za-z]\d/, '')
    .replace(/\((\d{2})\)/g, `${separator}$1`)
  if (/^\d{12,13}$/.test(text)) return { barCodeNumber: text }
  const { '01': product, '17': expiry } = elementsOf(text.slice(0, 100)) ?? {}
  if (!product && !expiry) return undefined
  return { barCodeNumber: product?.replace(/^0/, ''), expirationDate: dateOf(expiry) }
}
