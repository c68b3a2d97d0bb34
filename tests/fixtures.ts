import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test as base } from '@playwright/test'
import { startServer, type RunningServer } from '../demo-server/server.ts'

export { expect } from '@playwright/test'

type Control = NonNullable<RunningServer['control']>
type TestServer = RunningServer & { control: Control }

interface Fixtures {
  /** Undisturbed at the start of each test; what a test saves stays for the worker's next one. */
  server: TestServer
}

/** Every worker has a server of its own, with the built client and fresh sample data. */
export const test = base.extend<Fixtures, { workerServer: TestServer }>({
  workerServer: [
    // eslint-disable-next-line no-empty-pattern
    async ({}, use) => {
      const dataFolder = mkdtempSync(join(tmpdir(), 'tulan-data-'))
      const distFolder = process.env.DIST_FOLDER ?? 'dist'
      const server = await startServer({ port: 0, dataFolder, distFolder, control: true, quiet: true })
      await use(server as TestServer)
      await server.close()
      rmSync(dataFolder, { recursive: true, force: true })
    },
    { scope: 'worker' },
  ],
  server: async ({ workerServer }, use) => {
    await workerServer.control.reset()
    await use(workerServer)
  },
  baseURL: ({ server }, use) => use(server.url),
})
