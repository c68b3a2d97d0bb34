/*
 * Two pages for somebody who holds a token: the token in the address is sent to the server, which
 * answers with the person it stands for. `page` builds both states, and its `address` is the first
 * part of the URL as well as the part of the token's content that is read. The router resolves
 * `person` before the page shows, and `mainPage` turns the same value into the address of the
 * person's full record.
 */
import { clientConfig } from '@/core/config'
import { addressPath } from '@/core/http/calls'
import { rest } from '@/core/http/myrest'
import type { TulanRecord } from '@/core/records/types'
import type { Params, StateDef } from '@/framework/router/stateDef'
import type { PersonSummary } from './personSummary'

/** What a content token tells of somebody at the gate. */
export interface TokenedPerson {
  employee: PersonSummary
  /** The firm of a subcontractor's employee. */
  subcontractor?: TulanRecord & { state?: string }
  /** What a subcontractor's employee works on these days. */
  jobs?: TokenedJob[]
}

export interface TokenedJob extends TulanRecord {
  jobState?: string
  startDate?: number
  dueDate?: number
}

async function readPerson({ tokenId }: Params, name: string): Promise<TokenedPerson> {
  const content = (part: string) => ({ root: 'tulan', segments: ['tokened-content', tokenId, part] })
  const person = await rest<TokenedPerson>({ method: 'GET', ...content(name) })
  // The answer holds just the flag, so the address of the photo is built from the same token, with
  // `img` in place of the page's part. Without the flag `imageSource` stays unset.
  if (person.employee.photoExists)
    person.employee.imageSource = `${clientConfig.restBaseUrl}${addressPath({ method: 'GET', ...content('img') })}/`
  return person
}

const page = (
  name: string,
  address: string,
  mainPage: (person: TokenedPerson) => string | undefined,
): StateDef => ({
  name,
  parent: 'root',
  url: `/${address}/:tokenId`,
  resolve: { person: ({ params }) => readPerson(params, address) },
  component: () => import('./TokenedPersonPage.vue'),
  data: { supportFooter: true, mainPage: ({ person }: { person: TokenedPerson }) => mainPage(person) },
})

/**
 * The second page has no main page when the answer names no firm, as that address needs the firm's
 * id.
 */
export default [
  page('employee', 'employee-info', ({ employee }) => `employee/${employee._id}`),
  page(
    'subcontractorEmployee',
    'subcontractor-employee-info',
    ({ employee, subcontractor }) =>
      subcontractor && `subcontractor/${subcontractor._id}/subcontractor-employee/${employee._id}`,
  ),
]
