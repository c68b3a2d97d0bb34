// The client as it is served: `dist/`.
import { install, mustRun } from './setup.mjs'

install()
mustRun('npx', ['vite', 'build', '--bypass-lock'])
