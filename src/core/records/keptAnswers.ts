import { isRecord } from '@/core/http/calls'
import { offline } from '@/core/http/hooks'
import { once } from '@/core/once'

/** The items stay the same objects. */
export function copyOf<Answer>(answer: Answer): Answer {
  if (Array.isArray(answer)) return [...answer] as Answer
  return isRecord(answer) ? { ...answer } : answer
}

type Keep = <Answer>(key: string, read: () => Promise<Answer>) => Promise<Answer>

/**
 * Answers that hold as long as the page: each is read one time, however many ask for it meanwhile, and
 * again only after a failure. Everyone gets a copy, to sort and filter.
 */
export function keptAnswers(): Keep {
  const reads = new Map<string, () => Promise<unknown>>()
  return async <Answer>(key: string, read: () => Promise<Answer>) => {
    const known = reads.get(key) ?? once(read)
    reads.set(key, known)
    const wasOffline = offline.isOffline()
    const answer = (await known()) as Answer
    // The device says "empty" for a list that it doesn't hold.
    if (wasOffline || offline.isOffline()) reads.delete(key)
    return copyOf(answer)
  }
}
