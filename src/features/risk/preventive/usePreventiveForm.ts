/*
 * Runs an action's form from its first defaults to its completion, on top of the general record
 * screen. A new action is prefilled first; the screen then prepares it, and watchers add what the
 * company, the host and the configuration supply later. Both ways of saving, alone or together
 * with a host record, build their data through the same `toSend`, which leaves the edited record
 * untouched. For a change of state the caller asks `preStateChange`, sets the state on the record,
 * and then calls `saveState`.
 */
import { computed, type ComputedRef, reactive, watch } from 'vue'
import type { CompanyRecord } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import { knownUser } from '@/core/page'
import { newRecordId } from '@/core/recordId'
import type { Read } from '@/core/read/useRead'
import { fillIn } from '@/core/records/fillIn'
import { createReference } from '@/core/records/references'
import { managingEntityService } from '@/core/tenants/managingEntityService'
import {
  type EntityReference,
  entityService,
  inform,
  page,
  type RecordScreenProps,
  t,
  useEntityDetail,
  useRead,
} from '@/framework/recordScreen'
import type { EntityDetail, RelatedKind } from '@/framework/records/entityDetail'
import { clock } from '@/ui/clock'
import { type CapaBehaviourStrategy, offeredBehaviours } from './behaviours'
import { askApprovalAndCompleteStemmingEntities } from './completeOrigins'
import preventiveModule from './module'
import { type Behaviour, isProcess, type Preventive, type PreventiveFormOptions } from './preventive'
import { lacksRootCause, preparePreventive, storedPreventive, takeFromCompany } from './preventiveRules'
import { uniqueRefs } from './stemming'

export interface PreventiveFormProps extends RecordScreenProps, PreventiveFormOptions {
  /** Is edited in place; the form starts a new one without it. */
  preventive?: Preventive
  company?: CompanyRecord | null
  companyRef?: EntityReference | null
  /** Within another record: when it is saved. The host itself has 0. */
  order?: number
}

interface PreventiveForm {
  screen: EntityDetail<Preventive>
  /** The reference stands in until the company is loaded. */
  company: ComputedRef<CompanyRecord | EntityReference | undefined>
  behaviours: Read<Behaviour[]>
  /** What the action stems from, with what the host has to add by now. */
  origins(): EntityReference[]
  /** False, after saying why, when the action may not have this state yet. */
  preStateChange(target: string): Promise<boolean>
  /** Saves the state that the record has been given; true when its origins may have changed with it. */
  saveState(target: string): Promise<boolean>
}

/**
 * Fills only what is still missing, so values from the caller win. An empty assignee list counts
 * as missing too, which `??=` alone would not notice. Where employees are managed, or no user is
 * known, supervisor and assignees stay as given.
 */
function startNew(action: Preventive, props: PreventiveFormProps): void {
  action.companyRef ??= props.companyRef ?? createReference(props.company, 'COMPANY') ?? undefined
  action.creationDate ??= clock.now()
  action.includeInActivityReport ??= props.defaultShowInPlan
  if (!page.user || page.user.isModuleEnabled('EMPLOYEE')) return
  action.supervisingUserRef ??= page.user.createRef()
  if (!action.assigneeRefs?.length) action.assigneeRefs = [page.user.createRef()]
}

/** The life cycle of an action, wherever its form stands. */
export function usePreventiveForm(
  props: PreventiveFormProps,
  host: { onSaved(action: Preventive): void; onCancel(): void },
): PreventiveForm {
  // One object for the life of the form: creating it inside `given` would lose the input at each
  // call.
  const scaffold: Preventive = {}
  // Vue returns the same proxy for the same object, so repeated calls see the same record.
  const given = (): Preventive => reactive(props.preventive ?? scaffold)
  // Runs before the screen is set up, so the defaults are already there when `preparePreventive`
  // fills in the rest.
  if (props.isNew || !given()._id) startNew(given(), props)

  // Asks the host anew at each call, since its references can change while the form is open. The
  // action's own come first and win over duplicates.
  const origins = () => {
    const { stemmerRefs } = props
    return uniqueRefs(
      given().stemmingEntityRefs,
      typeof stemmerRefs === 'function' ? stemmerRefs() : stemmerRefs,
    )
  }

  // Set only while `saveState` completes the action, and read by `toSend`; at other times the
  // record's own date is sent.
  let completedAt: number | undefined
  // Works on a shallow copy, so joined origins and the completion time reach the server without
  // appearing in the form.
  const toSend = (circumstances: Parameters<typeof storedPreventive>[1]) =>
    storedPreventive(
      { ...given(), stemmingEntityRefs: origins(), ...(completedAt && { completionDate: completedAt }) },
      circumstances,
    )
  async function performActualSave(isNew: boolean): Promise<Preventive> {
    const { isAwaitingTaskCompletion: isAwaiting } = props
    // The user and the host's answer about the task are awaited before the data is built, so the
    // action is sent as it stands after both.
    const action = toSend({
      user: await knownUser(),
      isAwaitingTaskCompletion: typeof isAwaiting === 'function' ? await isAwaiting() : isAwaiting,
    })
    return isNew ? entityService.create('preventive', action) : entityService.update('preventive', action)
  }

  const screen = useEntityDetail<Preventive>({
    module: preventiveModule,
    props,
    record: given,
    prepare: preparePreventive,
    rights: {
      modifyOthers: 'OTHERUSER_RELATED_DATA_MODIFY_CAPA',
      deleteOthers: 'OTHERUSER_RELATED_DATA_DELETE_CAPA',
    },
    withHost: {
      order: props.order ?? 20,
      name: t('PREVENTIVE.NAME'),
      // The id is given before the data is built, so the host can send and refer to a record that
      // the server hasn't seen yet. `??=` keeps that id when a save is repeated.
      toSend() {
        given()._id ??= newRecordId()
        return toSend({ user: page.user! })
      },
    },
    after: {
      cancelNew: ({ companyRef }) =>
        companyRef
          ? { state: 'company.list.preventives', params: { companyId: companyRef._id } }
          : { state: 'preventives' },
    },
    // A getter, because the user can still change the behaviour: action items belong only to a
    // process.
    get relatedRecords(): RelatedKind[] {
      return ['risk', 'incentive', 'meeting', ...(isProcess(given()) ? (['actionItem'] as const) : [])]
    },
    replace: () => ({ performActualSave }),
    // Hands over a shallow copy, so assigning to its fields doesn't alter the saved record.
    postSave: (saved) => host.onSaved({ ...saved }),
    postCancel: host.onCancel,
  })
  const { record } = screen

  // Reads the company only when the host gave none with an `ownerId`; the action's own reference
  // tells which one.
  const loaded = useRead(
    () => !props.company?.ownerId && record.companyRef?._id,
    (id) => companyService.getCompany(id),
  )
  screen.needs(loaded, () => !record.ownerId)
  const company = computed(() => loaded.data ?? props.company ?? record.companyRef)
  // Runs at once for a company that is already known, and again when a loaded one replaces it. An
  // `ownerId` that is already set is kept, while the address is taken from the company each time.
  watch(company, (known) => known && takeFromCompany(record, known), { immediate: true })

  if (props.attachedDepartmentRef) record.departmentRef = props.attachedDepartmentRef
  // The previous department is passed along to tell a value that came from the host from one the
  // user chose. Going from d1 to none clears d1; going from d2 to d3 leaves a department of the
  // user's own in place.
  watch(
    () => props.attachedDepartmentRef,
    (departmentRef, before) => {
      if (screen.beingEdited)
        fillIn(record, { departmentRef: departmentRef ?? undefined }, { departmentRef: before ?? undefined })
    },
  )

  // A failed read becomes null, for which `offeredBehaviours` still offers the direct action.
  const behaviours = useRead(async () =>
    offeredBehaviours(
      // Also without a connection an action can be written down.
      await managingEntityService
        .getConfigStrategyByClass<CapaBehaviourStrategy>('CapaBehavior')
        .catch(() => null),
      (await knownUser()).isModuleEnabled('CAPA_PROCESS'),
    ),
  )
  screen.needs(behaviours, () => screen.isNew && !record.capaBehaviour)
  watch(
    () => behaviours.data,
    (offered) => {
      // With a single behaviour there is nothing to choose, so a new action gets it directly. An
      // existing action keeps its own.
      if (screen.isNew && offered?.length === 1) record.capaBehaviour = { _class: offered[0] }
    },
  )

  return {
    screen,
    company,
    behaviours,
    origins,

    // Only completion is held back, and only while a required analysis is missing; other states
    // pass without a message.
    async preStateChange(target: string): Promise<boolean> {
      if (target !== 'Completed' || !lacksRootCause(record)) return true
      await inform({ message: t('PREVENTIVE.ALERT.ROOT_CAUSE_IS_MISSING') })
      return false
    },

    async saveState(target: string): Promise<boolean> {
      // Must be set before the save, which reads it through `toSend`.
      completedAt = target === 'Completed' ? clock.now() : undefined
      // Cleared after a failure as well, or a later ordinary save would send this completion time.
      await screen.save().finally(() => (completedAt = undefined))
      // Reached only when the save succeeded, so the origins are not offered for completion while
      // the action itself is unsaved. Other states give false without asking.
      return target === 'Completed' && askApprovalAndCompleteStemmingEntities(record)
    },
  }
}
