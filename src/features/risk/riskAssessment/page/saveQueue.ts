import { NotSaved } from '@/framework/records/entityDetail'

/**
 * One save after the other: the second must know the id that the first one got. `store` does for all that wait
 * together, and takes them out as it begins to send: whatever is asked for later waits anew.
 */
export function saveQueue<Request, Answer>(store: (waiting: Request[]) => Promise<Answer>) {
  let waiting: Request[] = []
  let answer: Promise<Answer>
  /** Rejects once the form is deleted, and then so does all that follows. */
  let last: Promise<unknown> = Promise.resolve()
  let length = 0

  function append(next: Promise<unknown>): void {
    last = Promise.all([last, next])
    last.catch(() => {})
  }
  function run<Result>(work: () => Promise<Result>): Promise<Result> {
    length++
    const turn = last.then(work).finally(() => length--)
    append(turn.catch(() => {}))
    return turn
  }

  return {
    isBusy: () => length > 0,
    run,
    add(request: Request): Promise<Answer> {
      if (!waiting.length) {
        const own: Request[] = (waiting = [])
        answer = run(() => store(own)).finally(() => own.splice(0))
      }
      waiting.push(request)
      return answer
    },
    /** Drops what waits, and what comes later unless the deletion fails. Settles once nothing is on its way. */
    async end(isDeleted: Promise<boolean>): Promise<void> {
      const before = last
      waiting.splice(0)
      append(
        isDeleted.then(
          (isGone) => isGone && Promise.reject(new NotSaved('It is deleted')),
          () => {},
        ),
      )
      await before
    },
  }
}
