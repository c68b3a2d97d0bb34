/*
 * Reads the accounts of one firm and lets them be created and edited in a form. The form works on
 * a copy; saving sends a new account whole and an existing one as its differences, then puts the
 * result into the list that was read.
 */
import { reactive } from 'vue'
import { page } from '@/core/page'
import { useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { createReference, createReferencesFromArray } from '@/core/records/references'
import { put } from '@/core/records/requests'
import { userService } from '@/features/administration'
import { byName } from '@/framework/lists/byName'
import { storeChanges } from '@/framework/records/lifeCycle/newest'
import { openForm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { Subcontractor } from './subcontractor'
import type { FirmAccounts, SubcontractorUser } from './subcontractorUser'

const newUser = (firm: Subcontractor): SubcontractorUser => ({
  _class: '.SubcontractorUser',
  account: { _class: '.Account' },
  relatedContractorRefs: [createReference(firm)],
  ownerIds: firm.ownerId ? [firm.ownerId] : [],
})

/**
 * The account and the list of firms are copied too, because `change` compares the form's values
 * with the shown record, which must stay as it was.
 */
const copyOf = (user: SubcontractorUser): SubcontractorUser => ({
  ...user,
  account: { ...user.account },
  relatedContractorRefs: user.relatedContractorRefs?.slice(),
})

const usersOf = (firmId: string) =>
  entityService.queryList<SubcontractorUser>('user', { subcontractorIds: [firmId] }, { showError: false })

/**
 * Needs an email and at least one related firm; the users are looked up by the first firm in the
 * list, which `newUser` fills with the firm of the page.
 */
function create(data: SubcontractorUser): Promise<SubcontractorUser> {
  const readUsers = () => usersOf(data.relatedContractorRefs![0]!._id)
  return put('user/subcontractor-user', {
    data,
    ...userService.forNewAccount(data.account.email!, readUsers),
  })
}

/** Only what was changed: the account may be edited elsewhere, too. */
const change = (shown: SubcontractorUser, changed: SubcontractorUser): Promise<SubcontractorUser> =>
  storeChanges('user', shown, changed, (data) => put(['user', data._id], { data }))

/** Reads the accounts of a firm and keeps them as they are changed. */
export function useFirmAccounts(firm: Subcontractor): FirmAccounts {
  const users = useRead(() => page.user!.hasPermission('USER_LIST') && firm._id, usersOf)

  // Replaces the account with the same id or appends it. Starts from an empty list when nothing
  // was read, so a new account shows even without the right to list users.
  function keep(saved: SubcontractorUser): void {
    const known = users.data ?? []
    const isKnown = known.some(({ _id }) => _id === saved._id)
    users.data = isKnown ? known.map((other) => (other._id === saved._id ? saved : other)) : [...known, saved]
  }

  return {
    users,
    async edit(shown) {
      // Read before the form opens, so that banned firms are not on offer.
      const firms = await entityService.queryList<Subcontractor>('subcontractor', {
        excludedProhibitionStates: ['PROHIBITED'],
      })
      const user = reactive(shown ? copyOf(shown) : newUser(firm))
      const { default: body } = await import('./SubcontractorUserFields.vue')
      await openForm({
        title: t('SUBCONTRACTOR.USER'),
        body,
        props: { user, firms: byName(createReferencesFromArray(firms)) },
        saveLabel: t('ACTIONS.SAVE'),
        async onSave() {
          const saved = await (shown ? change(shown, user) : create(user))
          // Reached after a successful save. The answer is laid over the form's values, so a field
          // that it lacks keeps what was entered.
          keep({ ...user, ...saved })
        },
      })
    },
  }
}
