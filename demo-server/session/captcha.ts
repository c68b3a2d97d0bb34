import { randomInt } from 'node:crypto'

/** Letters as lines on a grid four wide and six high; none that is easily taken for another. */
const strokes: Record<string, string> = {
  A: '0,6 2,0 4,6 M1,4 3,4',
  C: '4,1 3,0 1,0 0,1 0,5 1,6 3,6 4,5',
  E: '4,0 0,0 0,6 4,6 M0,3 3,3',
  F: '4,0 0,0 0,6 M0,3 3,3',
  H: '0,0 0,6 M4,0 4,6 M0,3 4,3',
  K: '0,0 0,6 M4,0 0,3 4,6',
  L: '0,0 0,6 4,6',
  M: '0,6 0,0 2,3 4,0 4,6',
  N: '0,6 0,0 4,6 4,0',
  P: '0,6 0,0 3,0 4,1 4,2 3,3 0,3',
  T: '0,0 4,0 M2,0 2,6',
  V: '0,0 2,6 4,0',
  X: '0,0 4,6 M4,0 0,6',
  Y: '0,0 2,3 4,0 M2,3 2,6',
  '3': '0,0 4,0 2,2 4,4 4,5 3,6 0,6',
  '4': '3,6 3,0 0,4 4,4',
  '7': '0,0 4,0 1,6',
}
const letters = Object.keys(strokes)
const lifetime = 10 * 60_000
const limit = 1000

/** Images of texts that only a person reads with ease. Each check value has its own, good for one try. */
export class Captchas {
  private readonly texts = new Map<string, { text: string; until: number }>()

  text(check: string): string {
    const known = this.texts.get(check)
    if (known && known.until > Date.now()) return known.text
    const text = Array.from({ length: 5 }, () => letters[randomInt(letters.length)]).join('')
    if (this.texts.size >= limit) this.texts.delete(this.texts.keys().next().value!)
    this.texts.set(check, { text, until: Date.now() + lifetime })
    return text
  }

  image(check: string): string {
    const glyphs = [...this.text(check)].map((letter, index) => {
      const place = `translate(${14 + index * 34 + randomInt(5)} ${11 + randomInt(9)})`
      const turn = `rotate(${randomInt(-18, 18)} 10 15) scale(5)`
      return `<path transform="${place} ${turn}" d="M${strokes[letter]}"/>`
    })
    const noise = Array.from({ length: 3 }, () => {
      const [from, over, to] = [randomInt(60), randomInt(60), randomInt(60)]
      return `<path stroke-width="1" d="M0 ${from}Q${randomInt(190)} ${over} 190 ${to}"/>`
    })
    return (
      `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 190 60" width="190" height="60">` +
      `<rect width="190" height="60" fill="#eef1f4"/><g fill="none" stroke="#1c252e" stroke-width=".55" ` +
      `stroke-linecap="round" stroke-linejoin="round">${glyphs.join('')}${noise.join('')}</g></svg>`
    )
  }

  /** Takes the check value out of use, whatever the outcome. */
  solve(check: string | undefined, answer: string | undefined): boolean {
    const known = check ? this.texts.get(check) : undefined
    if (!known || !check) return false
    this.texts.delete(check)
    return known.until > Date.now() && answer?.trim().toUpperCase() === known.text
  }
}
