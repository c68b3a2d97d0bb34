/*
 * Runs the measurements named on the command line, or all those beside it, and prints a table for
 * each. They share one session and run in order. Names are checked before that session is opened.
 */
import { readdirSync } from 'node:fs'
import { openSession } from '../session.ts'
import { readCommandLine, refuse } from '../setup.mjs'
import type { Measurement } from './measurement.ts'

/**
 * `memory.bench.ts` gives `memory`; any other file gives an empty array, which `flatMap` drops.
 */
const all = readdirSync(import.meta.dirname).flatMap((file) => /^(.+)\.bench\.ts$/.exec(file)?.[1] ?? [])
const { positionals } = readCommandLine({ allowPositionals: true })
const chosen = positionals.length ? positionals : all
const unknown = chosen.find((name) => !all.includes(name))
if (unknown) refuse(`There is no measurement "${unknown}", only ${all.join(', ')}.`)

const session = await openSession(process.env.RUN_FOLDER!)
try {
  for (const name of chosen) {
    console.log(`\n${name}`)
    try {
      const measure: Measurement = (await import(`./${name}.bench.ts`)).default
      console.table(await measure(session))
    } catch (error) {
      // The next measurement still runs, and the exit code tells of the failure at the end.
      console.error(error)
      process.exitCode = 1
    }
  }
} finally {
  await session.close()
}
