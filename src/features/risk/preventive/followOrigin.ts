import { type Ref, watch } from 'vue'
import { isSameContent } from '@/core/records/mergeRecord'
import type { Preventive } from './preventive'

/**
 * For an action that is entered together with another record: what it has from that goes on following it, until the
 * user enters something else.
 *
 * @example followOrigin(newPreventive, () => actionFor(record))
 */
export function followOrigin(
  action: Readonly<Ref<Preventive | undefined>>,
  proposal: () => Preventive,
): void {
  watch(proposal, (now, before) => {
    const { value } = action
    for (const field of value ? (Object.keys(now) as (keyof Preventive)[]) : [])
      if (!isSameContent(now[field], before[field]) && isSameContent(value![field], before[field]))
        Object.assign(value!, { [field]: now[field] })
  })
}
