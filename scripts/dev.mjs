// Hot reload, with the stand-in server behind it.
import { spawn } from 'node:child_process'
import { install, mustRun, readNumber, root } from './setup.mjs'

install()
const port = readNumber('DEMO_PORT', process.env.DEMO_PORT ?? '8090', { from: 1, to: 65_535 })
const server = spawn('node', ['--import', 'tsx', 'demo-server/index.ts', '--port', String(port)], {
  cwd: root,
  stdio: 'inherit',
})
process.on('exit', () => server.kill())
// By default SIGINT ends Node without an 'exit' event, and the listener above would not stop the
// server.
process.on('SIGINT', () => process.exit())
// A fixed head start for the server; nothing here checks that it answers.
await new Promise((resolve) => setTimeout(resolve, 1000))
mustRun('npx', ['vite', ...process.argv.slice(2)], { DEMO_SERVER: `http://localhost:${port}` })
