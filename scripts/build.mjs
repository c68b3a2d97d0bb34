// The client as it is served: `dist/`.
import { install, mustRun } from './setup.mjs'

install()
mustRun('npx', ['vite', 'build', '--bypass-lock', ...process.argv.slice(2)], { COMPRESS: 'true' })
