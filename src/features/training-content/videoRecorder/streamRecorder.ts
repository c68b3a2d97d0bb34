const types = ['video/webm;codecs=vp9,opus', 'video/webm;codecs=vp8,opus', 'video/webm']

export interface StreamRecorder {
  /** Missing where the browser chose it. */
  readonly mimeType?: string
  readonly hasSound: boolean
  /** Settles when the recording has ended, also by itself because its sources have. */
  readonly ended: Promise<void>
  pause(): void
  resume(): void
  stop(): Promise<Blob>
}

/** Records from now on. */
export function recordStream(stream: MediaStream): StreamRecorder {
  const mimeType = types.find((type) => MediaRecorder.isTypeSupported(type))
  const recorder = new MediaRecorder(stream, mimeType ? { mimeType } : {})
  const chunks: Blob[] = []
  recorder.addEventListener('dataavailable', ({ data }) => void (data.size && chunks.push(data)))
  const ended = new Promise<void>((resolve) =>
    recorder.addEventListener('stop', () => resolve(), { once: true }),
  )
  recorder.start(1000)
  return {
    mimeType,
    hasSound: stream.getAudioTracks().length > 0,
    ended,
    pause: () => recorder.pause(),
    resume: () => recorder.resume(),
    async stop() {
      if (recorder.state !== 'inactive') recorder.stop()
      await ended
      return new Blob(chunks, { type: 'video/webm' })
    },
  }
}
