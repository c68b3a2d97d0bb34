// What the project measures of itself, in a fresh build: every `scripts/bench/*.bench.ts`, or those named.
import { runWithBrowser } from './setup.mjs'

runWithBrowser('scripts/bench/run.ts', { COMPRESS: 'true' })
