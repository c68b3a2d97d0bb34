/** What a worker does with its one task; a failure reaches the page as an error of the worker. */
export function answerWith<Task>(make: (task: Task) => Promise<Blob>): void {
  onmessage = ({ data }: MessageEvent<Task>) => make(data).then((file) => postMessage(file), reportError)
}
