import { isRecord } from '@/core/http/calls'
import type { EntityReference } from '@/core/records/types'
import { replaceParams } from '@/framework/router/router'

/** Which tasks a list shows. */
interface ChosenTasks {
  filter: string
  assignee?: EntityReference
  company?: EntityReference
}

/** From the page's address. */
export function readChosen(text = ''): ChosenTasks | undefined {
  try {
    const chosen: unknown = JSON.parse(text)
    return isRecord(chosen) && typeof chosen.filter === 'string' ? (chosen as never) : undefined
  } catch {
    return undefined
  }
}

/** An address tells no more of people than their names. */
const brief = (one?: EntityReference) => one && { _id: one._id, name: one.name, type: one.type }

/** Puts them into the page's address, for whoever comes back to it. */
export const keepChosen = ({ filter, assignee, company }: ChosenTasks): void =>
  replaceParams({
    chosen: JSON.stringify({ filter, assignee: brief(assignee), company: brief(company) }),
  })
