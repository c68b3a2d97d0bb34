import { parseAnswer } from './json'

const opening = '{"list":['
/** So many characters are parsed in a few milliseconds. */
const sliceLength = 500_000
const mostTries = 20

/** Unlike a timer, a message is not held back in a hidden tab. */
const nextTask = () =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.addEventListener('message', () => resolve(port1.close()))
    port1.start()
    port2.postMessage(null)
  })

/** `response.text()` decodes a long answer in one go, and the page stands still meanwhile. */
export async function readInSlices(response: Response): Promise<string> {
  if (!response.body) return response.text()
  const reader = response.body.getReader()
  const decoder = new TextDecoder()
  let text = ''
  let pausedAt = 0
  for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
    text += decoder.decode(chunk.value, { stream: true })
    if (text.length - pausedAt < sliceLength) continue
    pausedAt = text.length
    await nextTask()
  }
  return text + decoder.decode()
}

/** The records from `start` on that fill about one slice. A cut inside a record is no valid JSON. */
function sliceAt(text: string, start: number, length: number) {
  let cut = start + length
  for (let tries = 0; tries < mostTries; tries++) {
    cut = text.indexOf('},{', cut) + 1
    if (!cut) break
    try {
      return { records: parseAnswer(`[${text.slice(start, cut)}]`) as unknown[], next: cut + 1 }
    } catch {
      continue
    }
  }
  return undefined
}

/**
 * `parseAnswer` that leaves the page usable while it reads the answer to a query with very many records.
 *
 * @example const { list } = (await parseInSlices(text)) as QueryAnswer<Employee>
 */
export async function parseInSlices(text: string, length = sliceLength): Promise<unknown> {
  if (text.length <= length || !text.startsWith(opening)) return parseAnswer(text)
  const slices: unknown[][] = []
  let start = opening.length
  for (;;) {
    await nextTask()
    const slice = sliceAt(text, start, length)
    if (!slice) break
    slices.push(slice.records)
    start = slice.next
  }
  const rest = parseAnswer(opening + text.slice(start)) as { list: unknown[] }
  return { ...rest, list: [...slices, rest.list].flat() }
}
