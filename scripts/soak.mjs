// Many writes from a phone on a bad connection; every one must be stored once. `--writes 1000 --seed 7`.
import { findChromium, install, run, runFolder } from './setup.mjs'

install()
const env = { CHROMIUM: findChromium(), RUN_FOLDER: runFolder() }
process.exitCode = run('node', ['--import', 'tsx', 'scripts/soak/run.ts', ...process.argv.slice(2)], env)
  ? 0
  : 1
