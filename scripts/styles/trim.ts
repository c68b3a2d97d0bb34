import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { basename, dirname, join, relative, sep } from 'node:path'
import type { AtRule, Container, Declaration, Root } from 'postcss'
import subsetFont from 'subset-font'

/** Removes the selectors that need a class which is not used, and what is empty without them. */
export function dropUnusedRules(root: Container, isUsed: (name: string) => boolean): void {
  root.walkRules((rule) => {
    const kept = rule.selectors.filter((selector) => {
      // A class inside `:is()` or `:not()` is not required.
      const required = selector.replace(/\(.*\)/s, '').match(/(?<=\.)[a-z][\w-]*/gi) ?? []
      return required.every(isUsed)
    })
    if (kept.length) rule.selectors = kept
    else rule.remove()
  })
  root.walkAtRules('media', (media) => void (media.nodes?.length || media.remove()))
}

const declaration = (face: AtRule, name: string) =>
  face.nodes!.find((node): node is Declaration => node.type === 'decl' && node.prop === name)!

function fontFaces(root: Root, family: RegExp): AtRule[] {
  const faces: AtRule[] = []
  root.walkAtRules('font-face', (face) => {
    if (family.test(declaration(face, 'font-family').value)) faces.push(face)
  })
  return faces
}

type SubsetOptions = Parameters<typeof subsetFont>[2]

/** Points a font face to a copy of its file that has only these characters. */
async function subsetFace(face: AtRule, characters: string, cache: string, options?: SubsetOptions) {
  const source = declaration(face, 'src')
  const folder = dirname(source.source!.input.file!)
  const [, address = ''] = /url\(["']?([^"')]+)/.exec(source.value)!
  const font = readFileSync(join(folder, address))
  const key = createHash('sha1')
    .update(font)
    .update(JSON.stringify([characters, options]))
  const file = join(cache, key.digest('hex'), basename(address))
  if (!existsSync(file)) {
    mkdirSync(dirname(file), { recursive: true })
    // Another build may read the file at any time.
    writeFileSync(`${file}.${process.pid}`, await subsetFont(font, characters, options))
    renameSync(`${file}.${process.pid}`, file)
  }
  source.value = source.value.replace(address, relative(folder, file).split(sep).join('/'))
}

/** `\f0f3` and `\!` as the characters that they stand for. */
const unescaped = (value: string) =>
  value
    .slice(1, -1)
    .replace(
      /\\([\da-f]+) ?|\\(.)/gi,
      (_all, code, plain) => plain ?? String.fromCodePoint(parseInt(code, 16)),
    )

/** Keeps the rules and the glyphs of these icons only. */
export async function trimIcons(root: Root, icons: Set<string>, cache: string): Promise<void> {
  dropUnusedRules(root, (name) => !name.startsWith('fa-') || icons.has(name))
  const animations: string[] = []
  root.walkDecls('animation-name', ({ value }) => void animations.push(value))
  root.walkAtRules('keyframes', (frames) => {
    if (frames.params.startsWith('fa-') && !animations.includes(frames.params)) frames.remove()
  })
  let glyphs = ''
  root.walkDecls('--fa', ({ value }) => void (glyphs += unescaped(value)))
  // The family names of older releases.
  for (const face of fontFaces(root, /Font Awesome 5|FontAwesome/)) face.remove()
  for (const face of fontFaces(root, /Font Awesome/)) await subsetFace(face, glyphs, cache)
}

/** What the client's languages need beyond Latin-1: Turkish and Azerbaijani; Croatian and Romanian. */
const extraLetters = ['ĞğİŞşƏə₺', 'ČčĆćĐđŠšŽžĂăȘșȚț']
const weights = { variationAxes: { wght: { min: 400, max: 700 } } }

function charactersOf(unicodeRange: string): string {
  return [...unicodeRange.matchAll(/U\+(\w+)(?:-(\w+))?/g)]
    .flatMap(([, from = '', to = from]) => {
      const first = parseInt(from, 16)
      const length = parseInt(to, 16) - first + 1
      return Array.from({ length }, (_, index) => String.fromCodePoint(first + index))
    })
    .join('')
}

/**
 * Cuts the text font to the weights in use, and gives each language's letters a small file. Of overlapping
 * faces the last one counts, so the large file of extended Latin loads only for other letters.
 */
export async function trimTextFont(root: Root, cache: string): Promise<void> {
  for (const face of fontFaces(root, /Inter/)) {
    const file = declaration(face, 'src').value
    if (/-(latin|cyrillic)-wght/.test(file))
      await subsetFace(face, charactersOf(declaration(face, 'unicode-range').value), cache, weights)
    if (!file.includes('-latin-ext-')) continue
    for (const letters of extraLetters) {
      const small = face.cloneAfter()
      const range = [...letters].map((letter) => `U+${letter.codePointAt(0)!.toString(16)}`)
      declaration(small, 'unicode-range').value = range.join(',')
      await subsetFace(small, letters, cache, weights)
    }
  }
}
