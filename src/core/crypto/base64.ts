/** A function takes only so many arguments. */
const sliceLength = 0x8000

export function toBase64(content: ArrayBuffer | Uint8Array<ArrayBuffer>): string {
  // Copies a typed array but only views an ArrayBuffer. Of a view on part of a buffer, just that
  // part is encoded.
  const bytes = new Uint8Array(content)
  let text = ''
  for (let start = 0; start < bytes.length; start += sliceLength)
    text += String.fromCharCode(...bytes.subarray(start, start + sliceLength))
  // Each character stands for one byte, so none exceeds 255, the highest code that `btoa` accepts.
  return btoa(text)
}

export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  // Throws when the text isn't valid Base64.
  const letters = atob(text)
  const bytes = new Uint8Array(letters.length)
  for (let index = 0; index < letters.length; index++) bytes[index] = letters.charCodeAt(index)
  return bytes
}
