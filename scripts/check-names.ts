// Registers the real features and fails on every name that leads nowhere.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { sep } from 'node:path'
import { requestPatterns } from '../src/catalog/requestPatterns/index.ts'
import type { Client } from './names/client.ts'
import { listsIn, namesInCode } from './names/codeNames.ts'
import { missingIcons } from './names/icons.ts'
import { loadClient } from './names/loadClient.ts'
import { checkMentions, type Mention } from './names/mentions.ts'
import { checkModule, firstLanguages, type SourceTree } from './names/moduleChecks.ts'
import { propsOf } from './names/props.ts'
import { flatten } from './texts.ts'

const problems: string[] = []
const read = (file: string) => readFileSync(file, 'utf8')
const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).map(
  (name) => `src/${name.split(sep).join('/')}`,
)

/** The keys of a language, and its groups with their dots. */
function readKeys(language: string): Set<string> {
  const keys = files
    .filter((file) => file.includes('/texts/') && file.endsWith(`/${language}.json`))
    .flatMap((file) => {
      try {
        return [...flatten(JSON.parse(read(file))).keys()]
      } catch (error) {
        problems.push(`Failed to parse language file ${file}: ${(error as Error).message}`)
        return []
      }
    })
  const groupsOf = (key: string) => [...key.matchAll(/\./g)].map(({ index }) => key.slice(0, index + 1))
  return new Set([...keys, ...keys.flatMap(groupsOf)])
}

const keys = new Map(firstLanguages.map((language) => [language, readKeys(language)]))
const tree: SourceTree = { exists: existsSync, hasText: (key, language) => keys.get(language)!.has(key) }

/** Labels may be plain texts too. */
const keyForm = /^[A-Z][A-Z0-9_]*\.[\w.-]*$|^[A-Z0-9]+(_[A-Z0-9]+)+$/

/** Each once, where it is first asked for. */
function missingTexts(texts: Client['texts']): string[] {
  const places = new Map(texts.toReversed().map(({ key, where }) => [key, where]))
  return [...places].flatMap(([key, where]) => {
    const missing = firstLanguages.filter((language) => !tree.hasText(key, language))
    return keyForm.test(key) && missing.length ? `${where}: no text '${key}' in ${missing.join(', ')}` : []
  })
}

/** Under another name than its row's, the question before a call is never asked. Groups in upper case belong to no call. */
const rows = new Set(requestPatterns.map(([name]) => name))
const strayMessages = [...keys.get('en')!].flatMap((key) => {
  const [, name] = /^SERVICE_MESSAGES\.([a-z][^.]*)\.$/.exec(key) ?? []
  return name && !rows.has(name) ? `SERVICE_MESSAGES.${name} has no row in src/catalog/requestPatterns` : []
})

/** A state hands its values to the props of the same names; a mistyped prop stays empty. */
function unfilledProps({ views }: Client): string[] {
  const pages = new Set(views.map(({ file }) => file))
  return [...pages].flatMap((file) => {
    const uses = views.filter((view) => view.file === file)
    return [...propsOf(file)].flatMap(([prop, isRequired]) => {
      const without = uses.filter(({ values }) => !values.includes(prop)).map(({ state }) => state)
      const isWrong = isRequired
        ? without.length
        : without.length === uses.length && !isPassedByParent(file, prop)
      if (!isWrong) return []
      const values = [...new Set(uses.flatMap((view) => view.values))].join(', ')
      return `${file}: nothing resolves prop '${prop}' in state ${without.join(', ')}. There are: ${values}`
    })
  })
}

/** A page that others embed or open as a dialog may have optional props that only they fill. */
function isPassedByParent(file: string, prop: string): boolean {
  const attribute = prop.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)
  const passing = new RegExp(`[\\s:]${attribute}[\\s=]|\\b${prop}[:,]`)
  return code.some((other) => other.file !== file && passing.test(other.content))
}

/** The router drops a parameter that the state doesn't take. */
const unknownParams = (mentions: Mention[], { parameters }: Client): string[] =>
  mentions.flatMap(({ kind, name, params = [], where }) =>
    params
      .filter((param) => kind === 'state' && parameters.get(name)?.includes(param) === false)
      .map((param) => `${where}: state '${name}' has no parameter '${param}'`),
  )

/** What a field offers with a label has a text each. */
const unnamedCodes = (mentions: Mention[], { prefixes }: Client): Client['texts'] =>
  mentions.flatMap(({ kind, name, codes = [], where }) => {
    const prefix = kind === 'label' && prefixes.get(name)
    return prefix ? codes.map((value) => ({ key: `${prefix}.${value}`, where })) : []
  })

const code = files
  .filter((file) => /\.(ts|vue)$/.test(file) && !/\.(test|d)\.ts$/.test(file))
  .map((file) => ({ file, content: read(file) }))

const strayModules = code
  .filter(
    ({ file, content }) => !file.endsWith('/module.ts') && /^export default defineModule\(/m.test(content),
  )
  .map(({ file }) => `${file}: Module file missing: ${file.replace(/[^/]+$/, 'module.ts')}`)

const client = await loadClient()
const allLists = code.flatMap(({ content }) => listsIn(content))
/** Of two with one name nobody knows here which is meant. */
const lists = new Map(allLists.filter(([name]) => allLists.filter(([other]) => other === name).length === 1))
const mentions = [
  ...client.mentions,
  ...code.flatMap(({ file, content }) => namesInCode(file, content, lists)),
]
problems.push(
  ...strayModules,
  ...strayMessages,
  ...client.faults,
  ...client.modules.flatMap((module) =>
    checkModule(module, tree).map((problem) => `${module.folder}/module.ts: ${problem}`),
  ),
  ...missingTexts([...client.texts, ...unnamedCodes(mentions, client)]),
  ...code.flatMap(({ file, content }) =>
    missingIcons(content).map((icon) => `${file}: the font has no icon '${icon}'`),
  ),
  ...unfilledProps(client),
  ...unknownParams(mentions, client),
  ...checkMentions(mentions, client.known),
)
for (const problem of new Set(problems)) console.error(problem)
// The client's own timers would keep the process alive.
process.stderr.write('', () => process.exit(problems.length ? 1 : 0))
