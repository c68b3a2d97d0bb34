import { parseArgs } from 'node:util'
import { sampleAccounts, sampleEmail, samplePassword } from './seed/accounts.ts'
import { startServer } from './server.ts'

export { startServer, type RunningServer, type ServerOptions } from './server.ts'

async function runFromCommandLine(): Promise<void> {
  const { values } = parseArgs({
    options: {
      port: { type: 'string', default: process.env.PORT ?? '8090' },
      host: { type: 'string', default: process.env.HOST },
      data: { type: 'string', default: process.env.DATA_FOLDER ?? '.data' },
      dist: { type: 'string', default: process.env.DIST_FOLDER },
      reset: { type: 'boolean', default: false },
      control: { type: 'boolean', default: process.env.CONTROL === 'true' },
      transport: { type: 'boolean', default: process.env.TRANSPORT === 'true' },
    },
  })
  const { port, host, data, dist, ...switches } = values
  const server = await startServer({
    port: Number(port),
    host,
    dataFolder: data,
    distFolder: dist,
    ...switches,
  })

  console.log(`Demo server at ${server.url}\n\nAccounts, all with the password ${samplePassword}:`)
  for (const { account, about } of sampleAccounts)
    console.log(`  ${sampleEmail(account).padEnd(34)} ${about}`)

  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => void server.close().then(() => process.exit()))
  }
}

if (process.argv[1] === import.meta.filename) await runFromCommandLine()
