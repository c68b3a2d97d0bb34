import { offline } from '@/core/http/hooks'
import { isUnreachable } from '@/core/http/repeatable'

/** The browsers' words for a file whose bytes never came; the renderer of PDFs passes on no more than these. */
const lostFile = /fetch|network|load failed|connection/i

/**
 * Nothing is wrong with the content, only with the line to it. A trainee may go on past a video, quiz or page that
 * can't be shown, but not because their phone had no reception.
 */
export function isOutOfReach(failure: unknown): boolean {
  if (offline.isOffline() || !navigator.onLine) return true
  const { status, message } = Object(failure) as { status?: number; message?: string }
  return status === undefined ? lostFile.test(message ?? '') : isUnreachable({ status })
}
