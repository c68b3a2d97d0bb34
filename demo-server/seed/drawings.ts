/*
 * Draws pictures and documents in memory and returns them as PNG or PDF bytes. A picture is a
 * function from a pixel to its colour: samplePhoto and mapTile each supply one, and png asks it
 * for every pixel, then packs the rows into chunks. A document goes from lines of text through
 * samplePdf, which writes drawing operators page by page, to pdfOf, which numbers the objects and
 * notes where they start. Nothing is kept between calls, and the arguments alone decide what is
 * drawn.
 */
import { crc32, deflateSync } from 'node:zlib'

type Colour = readonly [red: number, green: number, blue: number]

/**
 * The length counts the data alone, while the checksum also covers the name. An empty chunk is
 * therefore still 12 bytes long.
 */
function chunk(name: string, data: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(name, 'latin1'), data])
  const frame = Buffer.alloc(8)
  frame.writeUInt32BE(data.length, 0)
  frame.writeUInt32BE(crc32(content), 4)
  return Buffer.concat([frame.subarray(0, 4), content, frame.subarray(4)])
}

function png(width: number, height: number, colourAt: (x: number, y: number) => Colour): Buffer {
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  // Eight bits a channel, red, green and blue.
  header.set([8, 2], 8)
  // Each row starts with a filter byte, left at 0 for no filter, so a row 640 pixels wide takes
  // 1921 bytes.
  const rows = Buffer.alloc(height * (1 + width * 3))
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) rows.set(colourAt(x, y), y * (1 + width * 3) + 1 + x * 3)
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

/**
 * Light may exceed 1, and a Buffer would wrap a value above 255 round to a dark one, hence the
 * limits.
 */
const shade = (colour: Colour, light: number): Colour =>
  colour.map((part) => Math.max(0, Math.min(255, Math.round(part * light)))) as unknown as Colour

/** A hall as a phone might show it: wall, floor with a marked lane, and a rack or machine in it. */
export function samplePhoto(number: number): Buffer {
  const [width, height] = [640, 420]
  const wall: Colour = [[176, 190, 197] as const, [196, 188, 170] as const, [168, 180, 168] as const][
    number % 3
  ]!
  const machine: Colour = [[40, 92, 128] as const, [176, 98, 36] as const, [72, 110, 84] as const][
    number % 3
  ]!
  // Between 90 and 349, so the machine, 210 wide, ends inside the picture. Number 3 gives 90 + 291
  // % 260 = 121.
  const left = 90 + ((number * 97) % 260)
  return png(width, height, (x, y) => {
    const horizon = 210
    const isMachine = x > left && x < left + 210 && y > 110 && y < 300
    if (isMachine) return shade(machine, (x - left) % 70 < 5 || y % 64 < 5 ? 0.6 : 1.15 - (y - 110) / 500)
    if (y < horizon) return shade(wall, x % 160 < 3 ? 0.85 : 1.12 - y / 900)
    // Dividing by the depth below the horizon makes the lane spread towards the viewer: its inner
    // edge is about 61 pixels from the middle at the horizon and 274 at the bottom.
    const fromMiddle = Math.abs(x - width / 2) / (y - horizon + 60)
    if (fromMiddle > 1.02 && fromMiddle < 1.14) return (x + y) % 48 < 24 ? [232, 190, 44] : [44, 44, 44]
    return shade([138, 140, 142], 0.78 + (y - horizon) / 700)
  })
}

/** Signs that the built-in fonts of a PDF don't have. */
const plain: Record<string, string> = { ı: 'i', İ: 'I', ş: 's', Ş: 'S', ğ: 'g', Ğ: 'G' }
/**
 * Brackets delimit a PDF string and a backslash escapes, so each of them gets a backslash in
 * front.
 */
export const pdfText = (text: string) =>
  text.replace(/[ıİşŞğĞ]/g, (letter) => plain[letter]!).replace(/[\\()]/g, '\\$&')

/**
 * Lines are 20 points apart and start at height 736, so the 34th stands at 76, still on the page.
 */
const linesAPage = 34

/** A document of A4 pages, each given by the operators that draw it; its font is called F1. */
export function pdfOf(pages: readonly string[]): Buffer {
  // Objects 1 to 3 are the catalogue, the page list and the font. Each page then takes two
  // numbers, itself and its content: the second page is 6 and 7.
  const firstPage = 4
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${pages.map((_, index) => `${firstPage + 2 * index} 0 R`).join(' ')}] /Count ${pages.length} >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
    ...pages.flatMap((content, index) => [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents ${firstPage + 2 * index + 1} 0 R /Resources << /Font << /F1 3 0 R >> >> >>`,
      `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    ]),
  ]
  let file = '%PDF-1.4\n'
  // Offsets must be in bytes. Counting characters works because latin1 writes one byte for each.
  const places = objects.map((object, index) => {
    const place = file.length
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`
  const trailer = `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`
  return Buffer.from(file + table + trailer, 'latin1')
}

/** Lines of text under a title, on as many pages as they need. */
export const samplePdf = (title: string, lines: readonly string[]): Buffer =>
  pdfOf(
    Array.from({ length: Math.ceil(lines.length / linesAPage) || 1 }, (_, page) =>
      [
        `BT /F1 20 Tf 60 770 Td (${pdfText(title)}) Tj /F1 11 Tf 0 -14 Td`,
        ...lines
          .slice(page * linesAPage, (page + 1) * linesAPage)
          .map((line) => `0 -20 Td (${pdfText(line)}) Tj`),
        'ET',
      ].join('\n'),
    ),
  )

/** A piece of a map at any scale: blocks of houses between streets. */
export const mapTile = (x: number, y: number): Buffer =>
  png(256, 256, (across, down) => {
    // Positions run on across tiles, so streets meet at the edges.
    const [east, south] = [across + x * 256, down + y * 256]
    if (east % 256 < 9 || south % 256 < 9) return [250, 224, 150]
    if (east % 64 < 4 || south % 128 < 4) return [255, 255, 255]
    return (Math.floor(east / 64) * 7 + Math.floor(south / 128) * 13) % 11 === 0
      ? [205, 226, 196]
      : [236, 234, 228]
  })
