import { post } from '@/core/records/requests'
import { clock } from '@/ui/clock'

/** What the server prepares for one upload. The client passes it on and holds no credential of the host. */
interface BunnyUploadSession {
  bunnyVideoId?: string
  signature?: string
  /** Until when the signature holds. */
  expiration?: number
  libraryId?: string | number
  collectionId?: string
  tusEndpoint?: string
  /** Made by the server when the upload began. */
  videoResourceId?: string
}

export interface UploadProgress {
  percent: number
  bytesUploaded: number
  bytesTotal: number
  speedBytesPerSec: number
  /** Missing while nothing has got through. */
  etaSeconds?: number
}

export interface UploadedVideo {
  videoResourceId: string
  bunnyVideoId: string
}

interface UploadOptions {
  title?: string
  ownerId?: string
  durationSeconds?: number
  /** Gives the upload up. */
  signal?: AbortSignal
  onProgress?(progress: UploadProgress): void
}

const chunkSize = 52_428_800
const retryDelays = [0, 3000, 5000, 10_000, 30_000, 60_000]

/** Turns the counts of an upload that begins now into what a reader wants to know. */
export function progressMeter(): (bytesUploaded: number, bytesTotal: number) => UploadProgress {
  const start = clock.now()
  let last = { time: start, bytes: 0 }
  return (bytesUploaded, bytesTotal) => {
    const time = clock.now()
    const passed = (time - last.time) / 1000
    const speed = passed > 0 ? (bytesUploaded - last.bytes) / passed : 0
    const average = bytesUploaded / Math.max((time - start) / 1000, 0.001)
    last = { time, bytes: bytesUploaded }
    return {
      percent: Math.round((bytesUploaded / bytesTotal) * 100),
      bytesUploaded,
      bytesTotal,
      speedBytesPerSec: speed > 0 ? speed : average,
      etaSeconds: average > 0 ? Math.round((bytesTotal - bytesUploaded) / average) : undefined,
    }
  }
}

async function openSession(file: File, { title, ownerId, durationSeconds }: UploadOptions) {
  const session = await post<BunnyUploadSession | null>('video-resource/bunny/upload-session', {
    data: {
      title: title || file.name || '',
      ownerId: ownerId ?? '',
      durationSeconds: durationSeconds ?? null,
      fileSizeBytes: file.size || null,
    },
  })
  if (!session?.bunnyVideoId || !session.signature) throw new Error('upload-session-failed')
  return session as BunnyUploadSession & UploadedVideo & { signature: string }
}

/** Sends a video to the host; what was cut off goes on where it stopped. Rejects when that fails too. */
export async function startUpload(file: File, options: UploadOptions): Promise<UploadedVideo> {
  const { title, signal, onProgress } = options
  const [session, { Upload }] = await Promise.all([openSession(file, options), import('tus-js-client')])
  const { videoResourceId, bunnyVideoId } = session
  const measure = progressMeter()

  await new Promise<void>((resolve, reject) => {
    const upload = new Upload(file, {
      endpoint: session.tusEndpoint,
      chunkSize,
      retryDelays,
      removeFingerprintOnSuccess: true,
      headers: {
        AuthorizationSignature: session.signature,
        AuthorizationExpire: String(session.expiration),
        VideoId: bunnyVideoId,
        LibraryId: String(session.libraryId),
      },
      metadata: {
        filetype: file.type,
        title: title || file.name,
        collection: session.collectionId ?? '',
      },
      // Also while the device says that it is offline: that is when an upload is cut off.
      onShouldRetry({ originalResponse }) {
        const status = originalResponse?.getStatus() ?? 0
        return status < 400 || status >= 500 || [409, 423].includes(status)
      },
      onProgress: (sent, total) => total > 0 && onProgress?.(measure(sent, total)),
      onError: reject,
      onSuccess: () => resolve(),
    })
    function stop(): void {
      void upload.abort()
      reject(signal!.reason as Error)
    }
    if (signal?.aborted) return stop()
    signal?.addEventListener('abort', stop, { once: true })
    upload.start()
  })
  return { videoResourceId, bunnyVideoId }
}
