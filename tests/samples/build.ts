import { join } from 'node:path'
import { build } from 'vite'

/** The client with the sample features in place of its own. */
export async function buildWithSamples(outDir: string): Promise<void> {
  const find = /^@\/features$/
  await build({
    logLevel: 'error',
    resolve: { alias: [{ find, replacement: join(import.meta.dirname, 'features.ts') }] },
    build: { outDir, emptyOutDir: true },
  })
}
