import { referenceService } from '@/core/records/referenceService'
import { get } from '@/core/records/requests'
import type { ReferenceItem } from '@/core/records/types'
import type { InsuranceItem, Prescription } from '../prescription'

/** What the server says of a submission, if anything; the outcome stands in the prescription. */
export interface InsurerAnswer {
  message?: string
}

interface MedulaList {
  _id: string
  items: ReferenceItem[]
}

/** The insurer's lists, with the class that their entries have in a prescription. */
const classes = {
  '9.a': '.MedulaPrescriptionType',
  '9.b': '.MedulaPrescriptionSubType',
  '9.c': '.MedulaDosageUnit',
  '9.e': '.MedulaProvisionType',
  '9.f': '.MedulaDrugAdministrationRoute',
} as const
export type MedulaListId = keyof typeof classes
export type MedulaLists = Readonly<Record<MedulaListId, InsuranceItem[]>>

/** These act, although they are read: no answer may come from a cache. */
const act =
  (path: string) =>
  ({ _id }: Prescription) =>
    get<InsurerAnswer | null>([path, _id], { cacheable: false })

/** E-prescriptions at the national insurer, reached through the server. */
export const medulaService = {
  async getMedulaLists(): Promise<MedulaLists> {
    const lists = await referenceService.getList<MedulaList[]>('medula-lists')
    return Object.fromEntries(
      Object.entries(classes).map(([id, _class]) => {
        const items = lists.find(({ _id }) => _id === id)?.items ?? []
        return [id, items.map(({ _id, name }) => ({ _id, name, _class }))]
      }),
    ) as unknown as MedulaLists
  },

  sendPrescriptionWithVelSign: act('prescription/sign/perform'),
  deletePrescriptionWithVelSign: act('prescription/sign/delete'),
  sendPrescriptionWithoutVelSign: act('prescription/send-without-sign/perform'),
  deletePrescriptionWithoutVelSign: act('prescription/delete-without-sign'),
}
