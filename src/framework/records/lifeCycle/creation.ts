import { shallowRef } from 'vue'
import type { RecordAddress } from '@/catalog'
import { RestFailure } from '@/core/http/myrest'
import { isUnanswered } from '@/core/http/repeatable'
import { repeats } from '@/core/http/repeats'
import { entityService } from '@/core/records/entityService'
import { findCreated, type IsOther, noteCreated } from '@/core/records/findCreated'
import { isSameContent } from '@/core/records/mergeRecord'
import { otherwise } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { copyOf } from './draft'

/**
 * Makes the new record of one form. Where no answer came, the next call finds what the server has made of the first,
 * and stores there what was corrected since.
 *
 * @example
 * const creation = creationOf<Unit>('organizational-unit')
 * const stored = await creation.create(unit)
 */
export function creationOf<Kind extends TulanRecord>(address: RecordAddress, isOther?: IsOther) {
  /** The record as each attempt has sent it, the last one first, while nobody knows what the server has. */
  const unanswered = shallowRef<Kind[]>([])
  /** Its answer may still come. */
  let onItsWay: Kind | undefined
  let lastSent: unknown

  async function findSent(): Promise<{ sent: Kind; found: Kind } | undefined> {
    for (const sent of [onItsWay, ...unanswered.value]) {
      const found = sent && (await findCreated(address, sent, isOther))
      if (found) return { sent, found }
    }
    return undefined
  }
  const find = () => findSent().catch(otherwise(undefined))

  return {
    unanswered,
    find: async () => (await find())?.found,
    /** The form is closed: what comes next is another entry. */
    end: () => lastSent && repeats.endEntry(lastSent),
    async create(
      record: Kind,
      send = (): Promise<Kind> => entityService.create(address, record, isOther),
    ): Promise<Kind> {
      const last = await find()
      if (last) {
        const before = last.sent as Record<string, unknown>
        const corrected = Object.entries(record).filter(
          ([name, value]) => !isSameContent(before[name], value),
        )
        // The server may have given it another state than was sent, and its entries their ids.
        Object.assign(record, last.found, Object.fromEntries(corrected))
      }
      try {
        onItsWay = copyOf(record)
        const answer = await send()
        noteCreated(answer)
        unanswered.value = []
        return answer
      } catch (failure) {
        if (failure instanceof RestFailure && isUnanswered(failure) && !record._id) {
          const data = failure.call?.data as Kind
          lastSent = data
          const sent = copyOf(data)
          // The form's own values, also those in a copy of its record, have by now what was typed since.
          for (const name in sent) if (data[name] === record[name]) sent[name] = onItsWay![name]
          unanswered.value = [sent, ...unanswered.value.filter((one) => !isSameContent(one, sent))]
        }
        throw failure
      } finally {
        onItsWay = undefined
      }
    },
  }
}
