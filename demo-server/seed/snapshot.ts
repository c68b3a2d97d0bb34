import { createHash } from 'node:crypto'
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
} from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { Store } from '../records/store.ts'

const root = join(import.meta.dirname, '../..')
const sources = ['demo-server', 'src/catalog']

/** Named by the code that makes the samples and by the day, from which their dates count. */
function snapshotFile(): string {
  const hash = createHash('sha256').update(new Date().toDateString())
  for (const folder of sources) {
    const files = readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    for (const file of files.filter((name) => /\.\w+$/.test(name) && !name.endsWith('.test.ts')).toSorted())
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
  mkdirSync(folder, { recursive: true })
  const found = copyIfThere(snapshot, file)
  const store = new Store(folder)
  if (found) return { store, keep: async () => {} }
  return {
    store,
    keep: () => keepSnapshot(store, snapshot).catch((error) => console.warn('Samples are not kept.', error)),
  }
}

/**
 * Another server may remove the file at any time. Tests begin their day anew with each run, and nothing may have
 * happened later than now.
 */
function copyIfThere(from: string, to: string): boolean {
  try {
    if (statSync(from).mtimeMs > Date.now()) return false
    copyFileSync(from, to)
    return true
  } catch {
    return false
  }
}

async function keepSnapshot(store: Store, snapshot: string): Promise<void> {
  const unfinished = `${snapshot}.${process.pid}`
  await store.backup(unfinished)
  utimesSync(unfinished, new Date(), new Date())
  renameSync(unfinished, snapshot)
  const folder = dirname(snapshot)
  const outdated = readdirSync(folder).filter((name) => name.endsWith('.mdb') && name !== basename(snapshot))
  for (const name of outdated) rmSync(join(folder, name), { force: true })
}
