import { join } from 'node:path'
import { build } from 'vite'

/** The client with the sample features in place of its own. */
export async function buildClient(outDir: string): Promise<void> {
  await build({
    logLevel: 'error',
    resolve: { alias: [{ find: /^@\/features$/, replacement: join(import.meta.dirname, 'features.ts') }] },
    build: { outDir, emptyOutDir: true },
  })
}
