/*
 * Type-checks one sample in memory and compares the lines that `mistakesIn` reports with those
 * that end in `// wrong`. The sample has to compile without errors first, since only mistakes that
 * the compiler lets pass are of interest here. Lines without the mark count as well: they are the
 * near misses that must stay unreported.
 */
import ts from 'typescript'
import { expect, test } from 'vitest'
import { mistakesIn } from './mistakes'

/**
 * The type often decides: `from` is a number and would stay at 1 once taken out, while `people` is
 * an array and remains the same object. `isNew` may be taken out in `press`, which reads it anew
 * at each call, but not in `useMore`, whose name starts with `use`. `misspelt` shares `notPaged`
 * with `EntityQuery`, so the compiler accepts it in spite of `companyId`.
 */
const code = `
declare function save(): Promise<void>
declare function draw(): void
interface Screen { record: { name: string }; readonly isNew: boolean; leave(): void }
declare function useScreen(): Screen
declare function reactive<T extends object>(value: T): { [K in keyof T]: T[K] extends { value: infer V } ? V : T[K] }
const useCounter = () => reactive({ count: { value: 1 }, step: 2, get isEven() { return false } })

let last: Promise<void> | undefined
async function all(isNew: boolean) {
  save() // wrong
  isNew && save() // wrong
  save().then(draw) // wrong
  save().finally(draw) // wrong
  await save()
  void save()
  draw()
  save().catch(draw)
  save().then(draw, draw)
  last = save()
  return last
}

const screen = useScreen()
const { record, leave } = screen
const { isNew } = screen // wrong
const { isNew: isFirst } = useScreen() // wrong
const { step } = useCounter() // wrong
const { count } = useCounter() // wrong
const { isEven } = useCounter() // wrong
declare function useHost(): Screen | undefined
const { isNew: isOfHost } = useHost()! // wrong
const period = reactive({ from: 1, people: ['a'] })
const { from } = period // wrong
const { people } = period
declare function defineProps<Props>(): Props
const { isShown } = defineProps<{ isShown: boolean }>()
const props = defineProps<{ isOpen: boolean }>()
const { isOpen } = props // wrong
interface Read { data?: string[]; reload(): void }
declare function useRead(): Read
const { data, reload } = useRead() // wrong
let { record: replaced } = screen // wrong
declare const events: { on(name: string, listener: () => void): () => void }
declare function setInterval(run: () => void, pause: number): number
events.on('saved', draw)
function useClock() {
  events.on('saved', draw) // wrong
  setInterval(draw, 9) // wrong
  return events.on('saved', draw)
}
function useMore() {
  const { isNew } = useScreen() // wrong
  return isNew
}
const press = () => {
  const { isNew } = screen
  return isNew
}

interface EntityQuery { companyIds?: string[]; notPaged?: boolean }
interface EmployeeQuery extends EntityQuery { gender?: string }
declare function read(query?: EntityQuery | { report: boolean }): void
const misspelt = { companyId: ['a'], notPaged: true }
const right = { companyIds: ['a'] }
const women: EmployeeQuery = { gender: 'FEMALE' }
read(right)
read({ ...right, notPaged: true })
read({ ...women, notPaged: true })
read(misspelt) // wrong
read({ ...misspelt }) // wrong
declare function show(settings: { query?: EntityQuery }): void
declare const id: string | undefined
show({ query: { ...right, ...(id && { companyIds: [id] }) } })
show({ query: { ...right, ...(id && { companyId: [id] }) } }) // wrong`

test('finds what compiles and then goes wrong', () => {
  const host = ts.createCompilerHost({})
  const { getSourceFile } = host
  host.getSourceFile = (name, ...rest) =>
    name === 'a.ts'
      ? ts.createSourceFile(name, code, ts.ScriptTarget.ES2023, true)
      : getSourceFile(name, ...rest)
  // Without the DOM library the sample is free to declare `screen` itself. `strict` keeps
  // `undefined` in the types, which gives the `!` after `useHost()` something to remove.
  const program = ts.createProgram(['a.ts'], { lib: ['lib.es2023.d.ts'], strict: true }, host)
  const file = program.getSourceFile('a.ts')!
  expect(program.getSemanticDiagnostics(file)).toEqual([])
  const lines = mistakesIn(ts, program.getTypeChecker(), file).map(
    ({ start }) => file.getLineAndCharacterOfPosition(start).line,
  )
  const all = code.split('\n')
  // Findings come in the order of the walk through the tree, which here is that of the lines; a
  // line reported twice would fail.
  expect(lines.map((line) => all[line])).toEqual(all.filter((line) => line.endsWith('// wrong')))
})
