// Builds the client and starts it with the stand-in server and sample data.
import { install, mustRun } from './setup.mjs'

install()
mustRun('npx', ['vite', 'build', '--bypass-lock', '--logLevel', 'warn'])
mustRun('node', ['--import', 'tsx', 'demo-server/index.ts', '--dist', 'dist', ...process.argv.slice(2)])
