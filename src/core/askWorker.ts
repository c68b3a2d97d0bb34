import { newRelease } from './newRelease'

/**
 * Gives a worker its one task and ends it after the answer. The page goes on answering meanwhile.
 *
 * @example await askWorker<Blob>(new Worker(new URL('./pdf.worker.ts', import.meta.url), { type: 'module' }), task)
 */
export const askWorker = <Answer>(worker: Worker, task: object): Promise<Answer> =>
  new Promise<Answer>((resolve, reject) => {
    worker.addEventListener('message', ({ data }: MessageEvent<Answer>) => resolve(data))
    worker.addEventListener('error', (failure: Event) => {
      // Only a script that runs can say what went wrong.
      if (!(failure instanceof ErrorEvent)) newRelease.noteMissing(failure)
      reject(failure)
    })
    worker.postMessage(task, [])
  }).finally(() => worker.terminate())
