// What the project measures of itself, in a fresh build: bytes and time until a page can be used.
import { findChromium, install, mustRun } from './setup.mjs'

install()
mustRun('npx', ['vite', 'build', '--bypass-lock', '--logLevel', 'warn'])
mustRun('node', ['--import', 'tsx', 'scripts/bench/run.ts'], { CHROMIUM: findChromium() })
