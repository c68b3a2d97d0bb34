/*
 * Compiles a small sample in memory and checks that `floatingPromises` reports just the lines
 * marked `forgotten`, so that a new case needs only a new line in the sample.
 */
import ts from 'typescript'
import { expect, test } from 'vitest'
import { floatingPromises } from './floating'

const code = `
declare function save(): Promise<void>
declare function draw(): void
let last: Promise<void> | undefined
async function all(isNew: boolean) {
  save() // forgotten
  isNew && save() // forgotten
  save().then(draw) // forgotten
  save().finally(draw) // forgotten
  await save()
  void save()
  draw()
  save().catch(draw)
  save().then(draw, draw)
  last = save()
  return last
}`

test('finds the promises that nobody waits for', () => {
  const host = ts.createCompilerHost({})
  const { getSourceFile } = host
  // Only `a.ts` comes from memory; the library files, without which `Promise` has no type, still
  // come from the host.
  host.getSourceFile = (name, ...rest) =>
    name === 'a.ts'
      ? ts.createSourceFile(name, code, ts.ScriptTarget.ES2023, true)
      : getSourceFile(name, ...rest)
  const program = ts.createProgram(['a.ts'], { lib: ['lib.es2023.d.ts'] }, host)
  const file = program.getSourceFile('a.ts')!
  const lines = floatingPromises(ts, program.getTypeChecker(), file).map(
    ({ start }) => file.getLineAndCharacterOfPosition(start).line,
  )
  // Order and repeats count too: two findings on one line would fail.
  expect(lines.map((line) => code.split('\n')[line])).toEqual(
    code.split('\n').filter((line) => line.includes('forgotten')),
  )
})
