// `npm run texts`: adds, finds, moves, removes and sorts texts.
import { readFileSync } from 'node:fs'
import { basename, join, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'
import { checkTexts } from './check-texts.ts'
import { groupOf, isCovered, readLoginKeys, readTextFiles, writeTextFiles, type TextFile } from './texts.ts'

const usage = `npm run texts -- <command>
  add [folder] [--replace]   reads lines of "KEY | English | Turkish" (or tab-separated) from stdin, or JSON:
                             { "KEY": ["English", "Turkish"], "KEY2": { "en": "…", "tr": "…", "de": "…" } }
                             Each key goes to the folder that owns its group; new groups go to [folder].
                             A key that exists keeps its text, unless --replace is given.
  find <pattern>             lists the keys whose name, English or Turkish text matches the regular expression
  move <GROUP>... <folder>   gathers groups in one folder
  remove <KEY>...            removes keys, with all keys under them, in every language
  sort                       sorts every file by key`

/** Key to language to text. */
export type NewTexts = Map<string, Record<string, string>>

/**
 * A first "{" means JSON, anything else is read as lines. "DRILL.OLD | Old drill | Eski tatbikat"
 * gives DRILL.OLD with its texts under en and tr. Of a key given twice, the last one counts.
 */
export function parseInput(input: string): NewTexts {
  const rows = input.trimStart().startsWith('{')
    ? Object.entries(JSON.parse(input) as Record<string, string[] | Record<string, string>>)
    : input
        .split('\n')
        .filter((line) => line.trim())
        .map((line): [string, string[]] => {
          // A tab anywhere in the line makes it the separator, so such texts may contain "|".
          const [key = '', ...texts] = line.split(line.includes('\t') ? '\t' : '|').map((cell) => cell.trim())
          return [key, texts]
        })
  return new Map(
    rows.map(([key, texts]) => {
      const isList = Array.isArray(texts)
      // A list that is too short leaves undefined here, which the test for strings below turns
      // into the error.
      const byLanguage = isList ? { en: texts[0]!, tr: texts[1]! } : texts
      const areTexts =
        typeof byLanguage === 'object' && Object.values(byLanguage).every((text) => typeof text === 'string')
      // Refuses keys with an empty part, such as "A..B" or "A.". A list must have exactly two
      // texts; an object may name any languages.
      if (!/^[^\s.]+(\.[^.]+)*$/.test(key) || !areTexts || (isList && texts.length !== 2))
        throw new Error(`${key}: expected a key, an English and a Turkish text`)
      return [key, byLanguage]
    }),
  )
}

/**
 * Adds an empty file to the given list when there is none, so a text set in it is written along
 * with the others.
 */
function fileAt(files: TextFile[], folder: string, language: string): TextFile {
  const found = files.find((file) => file.folder === folder && file.language === language)
  if (found) return found
  files.push({ folder, language, texts: new Map() })
  return files.at(-1)!
}

/** Puts each text into the files that own its group; answers the keys that kept a different text. */
export function addTexts(
  files: TextFile[],
  texts: NewTexts,
  options: { folder?: string; replace?: boolean; loginKeys?: string[] } = {},
): string[] {
  // Only the owner's folder is used later, not its language. If two folders hold a group, the
  // later file decides.
  const owners = new Map(files.flatMap((file) => [...file.texts.keys()].map((key) => [groupOf(key), file])))
  const newGroups = new Set([...texts.keys()].map(groupOf).filter((group) => !owners.has(group)))
  if (newGroups.size && !options.folder)
    throw new Error(`No folder owns ${[...newGroups].join(', ')} yet: npm run texts -- add <folder>`)

  // The other languages follow when the wording has settled.
  const problems = () => checkTexts(files, [], options.loginKeys, ['en', 'tr'])
  // Problems that were there before must not block an addition, so only lines that are new
  // afterwards count.
  const knownProblems = new Set(problems())
  const kept = new Set<string>()
  for (const [key, byLanguage] of texts)
    for (const [language, text] of Object.entries(byLanguage)) {
      // The owning folder wins over the one given, which serves new groups only.
      const file = fileAt(files, owners.get(groupOf(key))?.folder ?? options.folder!, language)
      if (options.replace || !file.texts.has(key)) file.texts.set(key, text)
      else if (file.texts.get(key) !== text) kept.add(key)
    }
  // The texts are already in `files` when this throws, so a caller must not write them after an
  // error. A new key with only a German text ends here, as missing in en and tr.
  const newProblems = problems().filter((problem) => !knownProblems.has(problem))
  if (newProblems.length) throw new Error(newProblems.join('\n'))
  return [...kept]
}

/** Gathers a group in one folder. Of a key that is in two places, the target folder's text stays. */
export function moveGroup(files: TextFile[], group: string, folder: string): void {
  // filter() makes a list of its own, so files that fileAt adds during the loop are not visited.
  for (const file of files.filter((one) => one.folder !== folder))
    for (const [key, text] of file.texts) {
      if (groupOf(key) !== group) continue
      const target = fileAt(files, folder, file.language)
      if (!target.texts.has(key)) target.texts.set(key, text)
      file.texts.delete(key)
    }
}

/** One line for each key, in the form that `add` reads, under the name of its folder. */
function listTexts(files: TextFile[], isWanted: (cells: string[]) => boolean): string[] {
  return files
    .filter((file) => file.language === 'en')
    .flatMap(({ folder, texts }) => {
      // Turkish is looked up in the same folder only; a key without it gets an empty last cell.
      const turkish = fileAt(files, folder, 'tr').texts
      const rows = [...texts].map(([key, text]) => [key, text, turkish.get(key) ?? '']).filter(isWanted)
      return rows.length ? [`${folder}:`, ...rows.map((cells) => `  ${cells.join(' | ')}`)] : []
    })
}

/**
 * Both src/features/drills and src/features/drills/texts lead to the latter. src itself is
 * refused, as it has no separator after it.
 */
function textsFolder(path: string): string {
  const folder = relative('.', path)
  if (!folder.startsWith(`src${sep}`)) throw new Error(`${path} is not a folder in src/`)
  return basename(folder) === 'texts' ? folder : join(folder, 'texts')
}

function main(): void {
  const { positionals, values } = parseArgs({
    allowPositionals: true,
    options: { replace: { type: 'boolean' } },
  })
  const [command, ...names] = positionals
  // Other commands must not read stdin, or they would wait for input in a terminal.
  const input = command === 'add' ? readFileSync(0, 'utf8') : ''
  const files = readTextFiles('src')
  // Stops a mistyped key or group before anything changes, instead of letting the command do
  // nothing in silence.
  const requireKeys = (wanted: string[]) => {
    const keys = files.flatMap((file) => [...file.texts.keys()])
    const unknown = wanted.filter((name) => !keys.some((key) => isCovered(key, [name])))
    if (unknown.length) throw new Error(`No texts under ${unknown.join(', ')}`)
  }

  if (command === 'find' && names.length) {
    // Several patterns are alternatives, and upper and lower case are the same. This branch
    // returns before the files are written.
    const pattern = new RegExp(names.join('|'), 'i')
    const lines = listTexts(files, (cells) => cells.some((cell) => pattern.test(cell)))
    return console.log(lines.join('\n') || 'Nothing found.')
  } else if (command === 'add') {
    const folder = names[0] && textsFolder(names[0])
    const kept = addTexts(files, parseInput(input), { ...values, folder, loginKeys: readLoginKeys('src') })
    const lines = listTexts(files, ([key]) => kept.includes(key!))
    if (kept.length) console.log(['These exist and keep their text (see --replace):', ...lines].join('\n'))
  } else if (command === 'move' && names.length > 1) {
    // Takes the folder off the names first; otherwise requireKeys would look for it among the
    // keys.
    const folder = textsFolder(names.pop()!)
    requireKeys(names)
    for (const name of names) {
      // DRILL.TYPE is refused, as its group is DRILL. Groups moved earlier in the loop exist only
      // in memory then, so the error leaves the files on disk as they were.
      if (name !== groupOf(name))
        throw new Error(`${name} is part of ${groupOf(name)}, which moves as a whole`)
      moveGroup(files, name, folder)
    }
  } else if (command === 'remove' && names.length) {
    requireKeys(names)
    for (const { texts } of files)
      for (const key of texts.keys()) if (isCovered(key, names)) texts.delete(key)
  } else if (command !== 'sort') throw new Error(usage)
  // Reached only when the command went through, so an error leaves the disk untouched. `sort` has
  // no branch of its own: reading and writing again is all it does.
  writeTextFiles(files)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  try {
    main()
  } catch (error) {
    // Shows the message without a stack, since the usage and refused input arrive as errors too.
    console.error((error as Error).message)
    process.exitCode = 1
  }
}
