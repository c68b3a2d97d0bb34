// Builds the client and starts it with the stand-in server and sample data.
import { install, runScript } from './setup.mjs'

install()
runScript('demo-server/index.ts', ['--dist', 'dist', '--build'])
