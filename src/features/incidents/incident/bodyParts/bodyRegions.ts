/** A part of the drawn figure, which is 360 high and has its middle at x = 0. */
export interface BodyRegion {
  /** The part's code in the European statistics on accidents at work. */
  code: string
  path: string
  /** Drawn once more on the other side. */
  isPaired?: boolean
}

/** One half of the body below the head. Regions are cut to it, so their own edges may be rough. */
export const silhouette = `M-.5 42H8C8 52 8 56 11 59C17 64 28 65 35 69C43 73 45 82 46 93C47 104 49 114 51 125
  C55 136 58 148 60 162L63 177C68 180 73 186 76 193C77 196 74 197 72 195L69 191L73 209C74 213 70 214 69 210
  L66 200L67.5 214C67.5 218 63.5 218 63.2 214L61.5 201L61.2 213C61 217 57.2 217 57.2 213L57 200
  L55.2 208C54.5 211 51.2 211 51.5 207L53 191C52.5 186 53 183 53.5 180C50 168 42 150 39 132
  C36 122 33 112 31 102C30 116 26 128 26 140C26 152 32 164 33 180C35 202 32 226 28 250C27 260 30 272 29 286
  C28 302 23 318 22 332C23 340 30 347 31 353C31 358 14 358 11 356C9 352 11 341 11 332C11 316 7 300 8 284
  C8 272 10 262 8 250C6 232 4 212 2 195Q1 193 -.5 193Z`

const paired = (code: string, path: string): BodyRegion => ({ code, path, isPaired: true })

// Later regions lie over earlier ones.
const legs = [
  paired('62', 'M0 170H40V330H0Z'),
  paired('64', 'M0 335H40V362H0Z'),
  paired('63', 'M0 322H40V339Q17 335 0 339Z'),
]
const arms = [
  paired('52', 'M31 84H56L72 176H46L34 132L31 104Z'),
  paired('54', 'M46 186H82V222H46Z'),
  paired('53', 'M46 178H66L71 186L68 191L71 198Q60 202 48 198Z'),
  paired('55', 'M46 173L66 167L69 178L48 185Z'),
  paired('51', 'M12 56H52V92Q40 100 31 102C31 86 24 72 12 66Z'),
]

export const front: BodyRegion[] = [
  ...legs,
  paired('61', 'M0 150H37V190Q18 204 0 199Z'),
  { code: '43', path: 'M-32 104H32V152Q20 176 3 194H-3Q-20 176 -32 152Z' },
  { code: '41', path: 'M-33 56H33V130Q12 130 0 114Q-12 130 -33 130Z' },
  ...arms,
  { code: '21', path: 'M-15 38H15V60Q9 70 0 71Q-9 70 -15 60Z' },
]

export const back: BodyRegion[] = [
  ...legs,
  paired('61', 'M0 150H37V194Q18 210 0 197Z'),
  { code: '31', path: 'M-33 56H33V156Q12 156 0 172Q-12 156 -33 156Z' },
  ...arms,
  { code: '21', path: 'M-15 38H15V62Q0 68 -15 62Z' },
]

const ear = paired('14', 'M15 24C20 19 22.5 24 21 29C20 33 18 36 14 36Z')
const head = 'M0 3C11 3 17 11 17 23C17 38 9 50 0 50C-9 50 -17 38 -17 23C-17 11 -11 3 0 3Z'

export const face: BodyRegion[] = [
  ear,
  { code: '12', path: head },
  { code: '11', path: 'M0 3C11 3 17 11 17 23Q13 17 0 17Q-13 17 -17 23C-17 11 -11 3 0 3Z' },
  paired('13', 'M2.5 26.5Q7.5 20.5 13 26Q7.5 31.5 2.5 26.5Z'),
]

export const backOfHead: BodyRegion[] = [
  ear,
  { code: '11', path: 'M0 3C11 3 17 11 17 23C17 36 11 45 0 45C-11 45 -17 36 -17 23C-17 11 -11 3 0 3Z' },
]

/** Lines that make the figure readable and stand for no part. */
export const frontLines = 'M0 29L-2 35H1M-4.5 41Q0 43.5 4.5 41M13 252Q18 258 23 252M-13 252Q-18 258 -23 252'
export const backLines = 'M0 70V166M9 84Q10 102 22 104M-9 84Q-10 102 -22 104M12 254H24M-12 254H-24'
