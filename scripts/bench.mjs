// What the project measures of itself, in a fresh build: every `scripts/bench/*.bench.ts`, or those named.
import { runWithBuild } from './setup.mjs'

runWithBuild('scripts/bench/run.ts', { COMPRESS: 'true' })
