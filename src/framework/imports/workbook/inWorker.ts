import type { CellChange } from './cells'
import type { Workbook } from './workbook'

export interface WorkbookTask {
  file: Blob
  sheet?: number
  changes?: readonly CellChange[]
}

/** The page goes on answering while a large file is read. */
function run<Answer>(task: WorkbookTask): Promise<Answer> {
  const worker = new Worker(new URL('./workbook.worker.ts', import.meta.url), { type: 'module' })
  return new Promise<Answer>((resolve, reject) => {
    worker.addEventListener('message', ({ data }: MessageEvent<Answer>) => resolve(data))
    worker.addEventListener('error', reject)
    worker.postMessage(task, [])
  }).finally(() => worker.terminate())
}

/** Rejects when the file is no workbook. */
export const readFile = (file: Blob, sheet?: number): Promise<Workbook> => run({ file, sheet })

/** The same file with other values in some of its cells. */
export async function changeFile(file: File, sheet: number, changes: readonly CellChange[]): Promise<File> {
  if (!changes.length) return file
  return new File([await run<Blob>({ file, sheet, changes })], file.name, { type: file.type })
}
