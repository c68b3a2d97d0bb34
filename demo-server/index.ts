/*
 * Starts the demo server from the command line and passes `startServer` on to code that imports
 * it. Options are read and checked first, then the client is built if asked for, and only then
 * does the server start and print its accounts and links.
 */
import { buildInto, mustRun, readCommandLine, readNumber, refuse } from '../scripts/setup.mjs'
import { sampleLinks } from './areas/training-content/sampleLinks.ts'
import { sampleAccounts, sampleEmail, samplePassword } from './seed/accounts.ts'
import { startServer } from './server.ts'

export { startServer, type RunningServer, type ServerOptions } from './server.ts'

async function runFromCommandLine(): Promise<void> {
  // An option given on the command line wins over its environment variable, which is only the
  // default.
  const { values } = readCommandLine({
    options: {
      port: { type: 'string', default: process.env.PORT ?? '8090' },
      host: { type: 'string', default: process.env.HOST },
      data: { type: 'string', default: process.env.DATA_FOLDER },
      dist: { type: 'string', default: process.env.DIST_FOLDER },
      build: { type: 'boolean', default: false },
      reset: { type: 'boolean', default: false },
      employees: { type: 'string' },
      control: { type: 'boolean', default: process.env.CONTROL === 'true' },
      transport: { type: 'boolean', default: process.env.TRANSPORT === 'true' },
    },
  })
  const { host, dist, build, ...switches } = values
  const port = readNumber('--port', values.port, { to: 65_535 })
  const employees = values.employees ? readNumber('--employees', values.employees, { from: 1 }) : undefined
  // `--build` has an effect only together with a `dist` folder to build into.
  if (build && dist) mustRun('npx', buildInto(dist), { COMPRESS: 'true' })
  // Another number of employees needs other sample data, and must not cost anybody theirs.
  const data = values.data ?? (employees ? `.data/${employees}-employees` : '.data')
  // `switches` still holds `port` and `employees` as text, so the parsed values must come after
  // the spread.
  const server = await startServer({
    ...switches,
    port,
    host,
    dataFolder: data,
    distFolder: dist,
    employees,
  }).catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'EADDRINUSE') return refuse(`Port ${port} is taken: choose another with --port.`)
    throw error
  })

  console.log(`Demo server at ${server.url}\n\nAccounts, all with the password ${samplePassword}:`)
  for (const { account, about } of sampleAccounts)
    console.log(`  ${sampleEmail(account).padEnd(34)} ${about}`)
  if (dist) {
    console.log('\nLinks that open without an account:')
    for (const { address, about } of sampleLinks) console.log(`  ${server.url}/${address}  ${about}`)
  }

  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    // With `once`, a second signal of the same kind is no longer caught here and ends the process
    // even if closing hangs.
    process.once(signal, () => void server.close().then(() => process.exit()))
  }
}

// Importing the module starts nothing; only running it directly does.
if (process.argv[1] === import.meta.filename) await runFromCommandLine()
