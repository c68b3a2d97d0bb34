import { clientConfig } from '@/core/config'
import { addressPath } from '@/core/http/calls'
import { rest } from '@/core/http/myrest'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { Params, StateDef } from '@/framework/router/stateDef'

/** Somebody at the gate, as a content token shows them. */
export interface TokenedPerson {
  employee: TulanRecord & {
    gender?: 'MALE' | 'FEMALE'
    occupation?: string
    subcontractorRef?: EntityReference
    photoExists?: boolean
    imageSource?: string
  }
  /** The firm of a subcontractor's employee. */
  subcontractor?: TulanRecord
}

async function readPerson({ tokenId }: Params, name: string): Promise<TokenedPerson> {
  const content = (part: string) => ({ root: 'tulan', segments: ['tokened-content', tokenId, part] })
  const person = await rest<TokenedPerson>({ method: 'GET', ...content(name) })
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

export default [
  page('employee', 'employee-info', ({ employee }) => `employee/${employee._id}`),
  page(
    'subcontractorEmployee',
    'subcontractor-employee-info',
    ({ employee, subcontractor }) =>
      subcontractor && `subcontractor/${subcontractor._id}/subcontractor-employee/${employee._id}`,
  ),
]
