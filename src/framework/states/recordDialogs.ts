/*
 * Opens new and stored records in dialogs, on the screens of their pages but without entering the
 * states of those pages. Both kinds put together a set of resolves, let `propsFor` run what the
 * screen needs, and pass the props to `openRecord`, whose promise is the caller's answer. For a
 * new record the company or tenant is settled first, if need be by asking the user. A stored
 * record is handed over as a copy, and its props can be made again for another revision.
 */
import { companyService } from '@/core/companies/companyService'
import { pageContext } from '@/core/context'
import { withAnswerOf } from '@/core/records/answers'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { RecordDialogOptions, StoredRecordDialogOptions } from '@/framework/fields/picker/recordForms'
import { useState } from '@/framework/router/router'
import type { PendingValues, ViewComponent } from '@/framework/router/stateDef'
import { loadComponent, propNames } from '@/framework/router/views'
import { t } from '@/ui/translate'
import type { EnrichedModule } from '../modules/definition'
import { recordName } from '../modules/names'
import { copyOf } from '../records/lifeCycle/draft'
import { openRecord } from '../records/recordDialog'
import type { ModulePages } from './moduleStates'
import { newRecordValues } from './newRecordValues'
import { companyOfNewRecord, tenantOfNewRecord } from './ownerOfNewRecord'
import { parentOf } from './recordParents'
import { recordValues, type Resolves } from './recordValues'

type Defaults = Partial<TulanRecord>

/** Runs each resolve once, when its value is first asked for. */
function pendingValues(resolves: Resolves, params: object): PendingValues {
  const started = new Map<string, Promise<unknown>>()
  const start = async (name: string) => resolves[name]?.(values)
  const values = new Proxy({} as PendingValues, {
    get(_, name: string) {
      if (name === 'params') return params
      // The promise is kept as soon as the resolve has returned it, so later readers join a
      // request that is still running.
      if (!started.has(name)) started.set(name, start(name))
      return started.get(name)
    },
  })
  return values
}

/** The props that the screen would get on its page, as far as the caller doesn't give them. */
async function propsFor(
  screen: ViewComponent,
  resolves: Resolves,
  params: object,
  given: Record<string, unknown> = {},
): Promise<Record<string, unknown>> {
  // Props of the caller also stand in as resolves, so values that derive from them agree: a given
  // `company` is the one that the fields of a new record are made from.
  const overrides = Object.fromEntries(Object.entries(given).map(([name, value]) => [name, () => value]))
  const values: Record<string, unknown> = pendingValues({ ...resolves, ...overrides }, params)
  // Resolves that no declared prop needs, directly or through another resolve, are not run.
  const names = propNames(await loadComponent(screen)).filter((name) => name in resolves)
  const props = await Promise.all(names.map(async (name) => [name, await values[name]]))
  // Given props are added even if they have no resolve, such as a hint for the screen.
  return { ...Object.fromEntries(props), ...given }
}

/** Makes a new record in a dialog, on the screen that its page would show. */
export const newRecordDialog =
  ({ primaryEntity: entity, ui }: EnrichedModule, { record: screen, newRecord, states }: ModulePages) =>
  async (
    defaults: Defaults,
    { title, props, isLeft }: RecordDialogOptions,
  ): Promise<TulanRecord | undefined> => {
    const parent = parentOf(entity)
    const needsTenant = entity.stateParent === 'managing-entity'
    // A parent brings its own company and a tenant's record has none, so a company has to be found
    // only for the remaining entities, unless the caller passes it as a prop.
    const needsCompany = entity.isCompanyRelated && !parent && !needsTenant && !props?.company
    const company =
      defaults.companyRef ??
      defaults.companyRefs?.[0] ??
      (needsCompany ? await companyOfNewRecord() : pageContext.company)
    const tenant = needsTenant ? await tenantOfNewRecord(defaults.ownerId) : undefined
    // The user gave up choosing, so no dialog is opened and the caller gets the same answer as for
    // one without a result.
    if ((needsCompany && !company) || (needsTenant && !tenant)) return undefined
    const resolves: Resolves = {
      // Stand in for what the parent states of the record's page resolve.
      company: () => (company?._id ? companyService.getCompany(company._id) : undefined),
      managingEntity: () => tenant,
      ...newRecordValues(entity, newRecord),
      ...(states?.new?.resolve as Resolves),
    }
    // Leaves out undefined fields, which would otherwise replace generated ones when
    // `entityReferences` are assigned to the record.
    const given = Object.fromEntries(Object.entries(defaults).filter(([, value]) => value !== undefined))
    const params: Record<string, unknown> = { entityReferences: given }
    if (parent) {
      const reference = given[parent.field] as EntityReference | undefined
      // With `machineryRef: { _id: 'm1' }` this sets `machineryId` to `m1`. Without such a
      // default, the parent is the one in the current address.
      params[parent.idParam] = reference?._id ?? useState().params[parent.idParam]
    }
    return openRecord({
      title: title ?? t(ui.translations.new),
      screen: screen!,
      props: await propsFor(screen!, resolves, params, props),
      isLeft,
    })
  }

/** Shows a stored record in a dialog, on the screen of its page. */
export const storedRecordDialog =
  ({ primaryEntity: entity, ui }: EnrichedModule, { record: screen, states }: ModulePages) =>
  async (id: string, options: StoredRecordDialogOptions): Promise<TulanRecord | undefined> => {
    const ofPage: Resolves = { ...recordValues(entity), ...(states?.edit?.resolve as Resolves) }
    // The request cache gives the same object to the page behind the dialog.
    async function record(values: PendingValues): Promise<unknown> {
      // Calls the page's resolve directly, because `values.record` would lead back to this
      // function.
      const shared = (await ofPage.record!(values)) as TulanRecord
      return withAnswerOf(shared, copyOf(shared))
    }
    const resolves: Resolves = { ...ofPage, record }
    // Used for the first props and again for each revision. Every call makes new pending values,
    // so the record is resolved anew and not taken from the earlier props.
    const propsOf = (recordId: string | undefined, beingEdited = false) => {
      // Parameters of an address are text, and `recordValues` compares with 'true', so the flag is
      // passed as a string.
      const params = { [`${recordName(entity)}Id`]: recordId, beingEdited: String(beingEdited) }
      return propsFor(screen!, resolves, params, options.props)
    }
    return openRecord({
      title: options.title ?? t(ui.translations.name),
      screen: screen!,
      props: await propsOf(id, options.beingEdited),
      isLeft: options.isLeft,
      propsOfRevision: propsOf,
      isForViewing: !options.beingEdited,
      afterDelete: options.onDeleted,
    })
  }
