/*
 * Gives each test worker a demo server of its own that serves the client built with the sample
 * features; the build and the data share a temporary folder, which is removed only after the
 * server has closed.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startServer } from '../../demo-server/server.ts'
import { clockScript } from '../clock.ts'
import { test as base } from '../fixtures.ts'
import { buildClient } from './buildClient.ts'

type Server = Awaited<ReturnType<typeof startServer>>

/** For blocks that no page of the client shows as the test needs them. */
export const test = base.extend<
  object,
  { workerServer: Server & { control: NonNullable<Server['control']> } }
>({
  workerServer: [
    // eslint-disable-next-line no-empty-pattern
    async ({}, use) => {
      const folder = mkdtempSync(join(tmpdir(), 'tulan-samples-'))
      const distFolder = join(folder, 'dist')
      await buildClient(distFolder)
      // Port 0 lets the system pick a free port, so several workers can run side by side.
      const server = await startServer({
        port: 0,
        dataFolder: join(folder, 'data'),
        distFolder,
        workerPrelude: clockScript,
        control: true,
        quiet: true,
      })
      await use(server as Server & { control: NonNullable<Server['control']> })
      await server.close()
      rmSync(folder, { recursive: true, force: true })
    },
    { scope: 'worker', timeout: 300_000 },
  ],
})
