/*
 * Checks the order in which a file's type, ending and name are settled: the requested format, then
 * the response headers, then the first bytes or the ending of the caller's name. Each row gives
 * only the fields that matter to it.
 */
import { expect, it } from 'vitest'
import { type ReceivedFile, resolveDownloadFileType } from './fileTypes'

const excel = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
/**
 * Two hex digits make one byte, so "ffd8ffe0" gives four. An empty text matches nothing and gives
 * an empty array.
 */
const bytes = (start: string) =>
  Uint8Array.from(start.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16))
const pdf = bytes('255044462d312e34')
/**
 * Stands in for the header reader of a response; a name other than Content-Type gets the
 * disposition.
 */
const headers =
  (type: string | null, disposition: string | null = null) =>
  (name: string) =>
    name === 'Content-Type' ? type : disposition

// In the row with two names, `filename*` wins although it comes second, and its %3B turns into a
// semicolon only after the field has been cut out. "constructor" is no key of the map, so the
// bytes decide.
it.each<[string, Partial<ReceivedFile>, [string, string, string | undefined]]>([
  ['the format', { format: '.EXCEL', defaultName: 'Olaylar' }, [excel, '.xlsx', 'Olaylar']],
  [
    'the format before the header',
    { format: 'jpeg', header: headers('text/html') },
    ['image/jpeg', '.jpg', undefined],
  ],
  [
    'the header',
    { header: headers(`${excel.toUpperCase()}; charset=x`) },
    [excel.toUpperCase(), '.xlsx', undefined],
  ],
  [
    'a name in another script',
    { header: headers('image/x', `attachment; filename="y.txt"; filename*=UTF-8''%C5%9Ee%3Bma.DWG`) },
    ['image/x', '.dwg', 'Şe;ma.DWG'],
  ],
  [
    'a quoted name',
    { header: headers(null, 'attachment; FILENAME="a; b.pdf"'), bytes: pdf },
    ['application/pdf', '.pdf', 'a; b.pdf'],
  ],
  [
    'a name that is not encoded',
    { header: headers(null, 'filename=100%.pdf ; x=1'), bytes: pdf },
    ['application/pdf', '.pdf', '100%.pdf'],
  ],
  [
    'the name of the caller before that of the server',
    { format: 'pdf', fileName: 'Mine', header: headers(null, 'filename=theirs.pdf') },
    ['application/pdf', '.pdf', 'Mine'],
  ],
  ['the bytes', { format: 'constructor', bytes: pdf }, ['application/pdf', '.pdf', undefined]],
  [
    'the bytes where the header says nothing',
    { header: headers('x/y'), bytes: bytes('ffd8ffe0') },
    ['x/y', '.jpg', undefined],
  ],
  [
    'the ending of the name of the caller',
    { fileName: 'plan.DOCX' },
    [expect.stringContaining('wordprocessingml'), '.docx', 'plan.DOCX'],
  ],
  ['nothing', {}, ['application/octet-stream', '', undefined]],
])('tells a file by %s', (_, file, [mimeType, extension, name]) => {
  expect(resolveDownloadFileType({ bytes: bytes(''), ...file })).toEqual({ mimeType, extension, name })
})
