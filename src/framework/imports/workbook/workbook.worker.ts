/*
 * Answers each posted task with one message: a Blob of the changed workbook if there are changes,
 * otherwise what was read. A failure goes to reportError, so nothing is posted.
 */
import type { WorkbookTask } from './inWorker'
import { changeCells, readWorkbook } from './workbook'

async function answer({ file, sheet, changes }: WorkbookTask) {
  const bytes = new Uint8Array(await file.arrayBuffer())
  return changes ? new Blob([changeCells(bytes, sheet!, changes)]) : readWorkbook(bytes, sheet)
}

onmessage = ({ data }: MessageEvent<WorkbookTask>) =>
  answer(data).then((made) => postMessage(made), reportError)
