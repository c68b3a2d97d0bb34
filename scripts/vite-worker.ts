/*
 * Runs a second build for the service worker once the main one has written its files. The steps
 * build on each other: configResolved keeps the settings, buildEnd collects the modules for
 * offline use, and writeBundle matches them with the files on disk, hashes those and compiles the
 * list into the worker.
 */
import { createHash } from 'node:crypto'
import { readdir, readFile } from 'node:fs/promises'
import { join, sep } from 'node:path'
import { build, type Plugin, type ResolvedConfig } from 'vite'
import { offlineFiles, offlineModules } from './offline-files.ts'
import { recordTypes } from '../src/catalog/recordTypes/index.ts'

/** The worker needs nothing of the record types but their addresses. */
const onlyAddresses: Plugin = {
  name: 'tulan-record-addresses',
  load: {
    filter: { id: /\/src\/catalog\/recordTypes\/index\.ts$/ },
    // Answers in place of the real module, so the worker's bundle takes in neither the other
    // fields nor what that module imports.
    handler: () => `export const recordTypes = ${JSON.stringify(recordTypes.map(({ path }) => ({ path })))}`,
  },
}

/** Builds `sw.js`, one plain script that carries the list of this release's files for working offline. */
export function workerPlugin(): Plugin {
  let config: ResolvedConfig
  let modules = new Set<string>()
  return {
    name: 'tulan-worker',
    apply: 'build',
    configResolved: (resolved) => void (config = resolved),
    buildEnd() {
      modules = offlineModules(this, [`${config.root}/main.html`, `${config.root}/login.html`])
    },
    writeBundle: {
      sequential: true,
      async handler({ dir = '' }, bundle) {
        // Paths become relative to the output folder and get forward slashes on every system, as
        // the names are compared with those in the list.
        const written = (await readdir(dir, { recursive: true, withFileTypes: true }))
          .filter((entry) => entry.isFile())
          .map((entry) =>
            join(entry.parentPath, entry.name)
              .slice(dir.length + 1)
              .split(sep)
              .join('/'),
          )
        const files = offlineFiles(modules, bundle, written).filter((name) => written.includes(name))
        // Names and contents both count, so the release id changes when a listed file is edited,
        // renamed, added or removed.
        const hash = createHash('sha1')
        for (const name of files) hash.update(name).update(await readFile(join(dir, name)))

        // Without configFile: false this build would load the project's own configuration, and
        // emptyOutDir: false keeps the release that was just written to the same folder.
        await build({
          configFile: false,
          root: config.root,
          mode: config.mode,
          logLevel: 'warn',
          publicDir: false,
          resolve: { alias: { '@': join(config.root, 'src') } },
          define: { RELEASE: JSON.stringify({ id: hash.digest('hex').slice(0, 12), files }) },
          plugins: [onlyAddresses],
          build: {
            target: config.build.target,
            outDir: dir,
            emptyOutDir: false,
            reportCompressedSize: false,
            rolldownOptions: {
              input: join(config.root, 'src/offline/worker/sw.ts'),
              output: { format: 'iife', entryFileNames: 'sw.js' },
            },
          },
        })
      },
    },
  }
}
