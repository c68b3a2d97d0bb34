// Many writes from a phone on a bad connection; every one must be stored once. `--writes 1000 --seed 7`.
import { runWithBrowser } from './setup.mjs'

runWithBrowser('scripts/soak/run.ts')
