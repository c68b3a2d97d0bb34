import { createHash } from 'node:crypto'
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { Store } from '../store.ts'

const root = join(import.meta.dirname, '../..')
const sources = ['demo-server', 'src/framework/modules/registry']

/** Named by the code that makes the samples and by the day, from which their dates count. */
function snapshotFile(): string {
  const hash = createHash('sha256').update(new Date().toDateString())
  for (const folder of sources) {
    const files = readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    for (const file of files.filter((name) => name.endsWith('.ts')).toSorted())
      hash.update(file).update(readFileSync(join(root, folder, file)))
  }
  return join(root, '.cache/samples', `${hash.digest('hex').slice(0, 16)}.mdb`)
}

/**
 * Opens the data of a folder. Making the samples takes a second or two, so an empty folder gets those that
 * another server made today; `keep` leaves them for the next one.
 */
export function openWithSamples(folder: string): { store: Store; keep: () => Promise<void> } {
  const file = Store.fileIn(folder)
  if (existsSync(file)) return { store: new Store(folder), keep: async () => {} }
  const snapshot = snapshotFile()
  if (existsSync(snapshot)) {
    mkdirSync(folder, { recursive: true })
    copyFileSync(snapshot, file)
    return { store: new Store(folder), keep: async () => {} }
  }
  const store = new Store(folder)
  return {
    store,
    async keep() {
      const unfinished = `${snapshot}.${process.pid}`
      await store.backup(unfinished)
      renameSync(unfinished, snapshot)
      const outdated = readdirSync(dirname(snapshot)).filter(
        (name) => name.endsWith('.mdb') && name !== basename(snapshot),
      )
      for (const name of outdated) rmSync(join(dirname(snapshot), name), { force: true })
    },
  }
}
