import { reactive } from 'vue'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { openForm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import NewPersonForm from './NewPersonForm.vue'
import type { PersonSettings } from './personSettings'
import { outSourceClass, thirdPartyType } from './personTypes'

export type NewPersonOptions = Pick<
  PersonSettings,
  'allowThirdPartySelection' | 'allowOutSourceSelection' | 'company'
> & { name?: string }

/** What is typed of somebody from outside. */
export interface PersonDraft {
  type?: string
  name?: string
  identityNumber?: string
  companyRef?: EntityReference
}

/** Made just now, and not found. */
export interface NewPerson extends EntityReference {
  isNew: true
}

/** Whoever works for several tenants makes the person for the one that has the workplace. */
async function tenantOf(companyRef: EntityReference | undefined): Promise<string | undefined> {
  const { ownerIds = [] } = await knownUser()
  if (!companyRef || ownerIds.length < 2) return ownerIds[0]
  return (await entityService.queryById<TulanRecord>('company', companyRef._id)).ownerId
}

async function save(draft: PersonDraft): Promise<TulanRecord> {
  const { type, name, identityNumber, companyRef } = draft
  if (type === thirdPartyType) {
    return entityService.create<TulanRecord>('third-party-person', {
      _class: '.ThirdPartyPerson',
      ownerId: await tenantOf(companyRef),
      name,
      uniqueName: identityNumber,
      companyRef: createReference(companyRef, 'COMPANY') ?? undefined,
    })
  }
  // There are no records of them: the number tells that two records name the same person.
  return { _id: identityNumber || entityService.getNewIdSync(), name }
}

/** Asks for somebody who is in no list; answers with a reference, or with nothing when the user gave up. */
export async function openNewPerson(options: NewPersonOptions): Promise<NewPerson | undefined> {
  const types = [
    ...(options.allowThirdPartySelection ? [thirdPartyType] : []),
    ...(options.allowOutSourceSelection ? [outSourceClass] : []),
  ]
  const { name, company } = options
  const companyRef = createReference(company) ?? undefined
  const draft = reactive<PersonDraft>({ type: types[0], name, companyRef })
  let saved: TulanRecord | undefined
  await openForm({
    title: t('PERSON.NEW'),
    body: NewPersonForm,
    props: { draft, types },
    saveLabel: t('ACTIONS.SAVE'),
    async onSave() {
      saved = await save(draft)
    },
  })
  // The identity number is for those who may open the person.
  return saved && { type: draft.type, _id: saved._id!, name: saved.name, isNew: true }
}
