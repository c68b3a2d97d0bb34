// Builds the client and starts it with the stand-in server and sample data.
import { buildInto, install, mustRun } from './setup.mjs'

install()
mustRun('npx', buildInto('dist'), { COMPRESS: 'true' })
mustRun('node', ['--import', 'tsx', 'demo-server/index.ts', '--dist', 'dist', ...process.argv.slice(2)])
