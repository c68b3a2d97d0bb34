const shifts = [
  [7, 12, 17, 22],
  [5, 9, 14, 20],
  [4, 11, 16, 23],
  [6, 10, 15, 21],
]
const sines = Array.from({ length: 64 }, (_, step) => Math.floor(Math.abs(Math.sin(step + 1)) * 2 ** 32))

/** Which word of the block a step reads, and how it mixes the three other parts of the state. */
const rounds: ((step: number, b: number, c: number, d: number) => [word: number, mix: number])[] = [
  (step, b, c, d) => [step, (b & c) | (~b & d)],
  (step, b, c, d) => [5 * step + 1, (d & b) | (~d & c)],
  (step, b, c, d) => [3 * step + 5, b ^ c ^ d],
  (step, b, c, d) => [7 * step, c ^ (b | ~d)],
]

/** The text's UTF-8 bytes, a 1 bit, zeros, and the length in bits: whole blocks of 64 bytes. */
function padded(text: string): DataView {
  const bytes = new TextEncoder().encode(text)
  const view = new DataView(new ArrayBuffer(Math.ceil((bytes.length + 9) / 64) * 64))
  new Uint8Array(view.buffer).set(bytes)
  view.setUint8(bytes.length, 0x80)
  view.setBigUint64(view.byteLength - 8, BigInt(bytes.length) * 8n, true)
  return view
}

/** The MD5 digest (RFC 1321) in lower-case hexadecimal digits. */
export function md5(text: string): string {
  const blocks = padded(text)
  const state = new Int32Array([0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476])
  for (let start = 0; start < blocks.byteLength; start += 64) {
    let [a, b, c, d] = state as unknown as [number, number, number, number]
    for (let step = 0; step < 64; step++) {
      const round = step >> 4
      const [word, mix] = rounds[round]!(step, b, c, d)
      const sum = (a + mix + sines[step]! + blocks.getInt32(start + (word % 16) * 4, true)) | 0
      const shift = shifts[round]![step % 4]!
      const turned = (sum << shift) | (sum >>> (32 - shift))
      ;[a, b, c, d] = [d, (b + turned) | 0, b, c]
    }
    for (const [index, part] of [a, b, c, d].entries()) state[index]! += part
  }
  const digest = new DataView(new ArrayBuffer(16))
  for (const [index, part] of state.entries()) digest.setInt32(index * 4, part, true)
  return Array.from(new Uint8Array(digest.buffer), (byte) => byte.toString(16).padStart(2, '0')).join('')
}
