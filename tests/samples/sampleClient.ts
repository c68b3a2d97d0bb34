import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'
import { startServer } from '../../demo-server/server.ts'
import { test as base } from '../fixtures.ts'

/** The client with the sample features in place of its own. */
async function buildClient(outDir: string): Promise<void> {
  await build({
    logLevel: 'error',
    resolve: { alias: [{ find: /^@\/features$/, replacement: join(import.meta.dirname, 'features.ts') }] },
    build: { outDir, emptyOutDir: true },
  })
}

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
      const server = await startServer({
        port: 0,
        dataFolder: join(folder, 'data'),
        distFolder,
        control: true,
        quiet: true,
      })
      await use(server as Server & { control: NonNullable<Server['control']> })
      await server.close()
      rmSync(folder, { recursive: true, force: true })
    },
    { scope: 'worker', timeout: 120_000 },
  ],
})
