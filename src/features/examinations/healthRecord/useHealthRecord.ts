import { onScopeDispose, shallowReactive, watch } from 'vue'
import { createReference } from '@/core/records/references'
import { typeInfo } from '@/core/records/typeInfo'
import {
  attempt,
  entityService,
  type EntityReference,
  myalert,
  page,
  t,
  useEntityDetail,
  useRead,
} from '@/framework/recordScreen'
import type { EntityDetail, EntityDetailOptions } from '@/framework/records/entityDetail'
import type { Employee } from '@/features/employees'
import type { NextStep } from '@/framework/states/callToAction'
import type { Health, HealthPart, SubRecord, TestFlag } from './health'
import { type CompletionRight, healthDataStateService } from './healthDataStateService'
import { type DraftSettings, useHealthDraft } from './healthDraft'
import type { HealthRecord } from './healthRecord'
import { type AssessmentResult, isAnyDenied, type PermitDecision, resultWithPermits } from './healthRules'

const stepOrder: (HealthPart | undefined)[] = ['prescription', 'report', undefined]

export interface HealthRecordOptions<Kind extends HealthRecord> extends EntityDetailOptions<Kind> {
  /** Without one the record needs no completion. */
  completionRight?: CompletionRight
  employee(): Employee
  /** Such records have no field for the physician who answers for them. */
  withoutPhysician?: boolean
  /** What is stored after the record, in this order. */
  parts?: readonly HealthPart[]
  /** By the choices in the form; all are shown without it. */
  isShown?(part: HealthPart, record: Kind): boolean
  /** Keeps a new record on the device. */
  draft?: DraftSettings
  /** Completes the copy that is sent. */
  toSend?(record: Kind): Kind
  /** What a completed record needs beside its state before it may be printed and reported. */
  isWhole?(record: Kind): boolean
  /** There is another result, or none any more. */
  decided?(result: AssessmentResult | undefined): void
}

/**
 * Gives a page the life cycle of a health record: completed by whoever may, answered for by a physician, stored
 * with all that belongs to it. Sections for the places in `health.ts` get the result as their prop.
 *
 * @example
 * const health = useHealthRecord<Referral>({
 *   module: referralModule,
 *   props,
 *   record: () => props.referral,
 *   employee: () => props.employee,
 *   completionRight: 'EXAMINATION_REFERRAL_COMPLETE',
 * })
 * const { record, screen } = health
 */
export function useHealthRecord<Kind extends HealthRecord>(options: HealthRecordOptions<Kind>): Health<Kind> {
  const {
    completionRight,
    employee,
    withoutPhysician,
    parts = [],
    toSend = (record: Kind) => record,
    isWhole,
  } = options
  const user = page.user!
  const mayComplete = !completionRight || user.hasPermission(completionRight)
  const endings: (() => unknown)[] = []
  const offeredSteps = shallowReactive<{ steps(): NextStep[]; of?: HealthPart }[]>([])

  /** Whoever stores a record that names no physician answers for it; until then nobody is shown as such. */
  const answeredFor = (record: Kind): Kind =>
    withoutPhysician || record.assigneeRefs?.length
      ? record
      : { ...record, assigneeRefs: mayComplete ? [user.createRef()] : [] }

  /** The record stays as it was typed until the server has answered. */
  const completed = (record: Kind): Kind =>
    toSend(
      completionRight
        ? healthDataStateService.handlePreSave(
            healthDataStateService.handleAssignee({ ...answeredFor(record) }, user),
            user,
            completionRight,
          )
        : { ...answeredFor(record) },
    )
  const isForMe = (record: Kind) =>
    (record.state === 'AWAITING_COMPLETION' && mayComplete) ||
    !!answeredFor(record).assigneeRefs?.some(({ _id }) => _id === user._id)

  /** The server has the record, but not all that its first save was to store. */
  let isUnfinished = !!options.draft?.isContinued && !!options.record()?._id
  function giveUpDraft(): void {
    isUnfinished = false
    draft?.remove()
  }
  async function end(): Promise<void> {
    // One that fails keeps nothing from the others.
    for (const action of endings) await attempt(action)
  }

  function prepare(record: Kind): void {
    if (options.props?.isNew || !record._id) Object.assign(record, answeredFor(record))
    options.prepare?.(record)
  }
  function takeOver(stored: Kind): void {
    Object.assign(record, stored)
    prepare(record)
  }

  const screen: EntityDetail<Kind> = useEntityDetail<Kind>({
    ...options,
    rights: { canNonOwnerModifyEntity: isForMe, ...options.rights },
    prepare,
    async postSave(saved) {
      giveUpDraft()
      await options.postSave?.(saved)
    },
    async postCancel() {
      giveUpDraft()
      if (screen.isNew) await end()
      await options.postCancel?.()
    },
    async postDelete() {
      giveUpDraft()
      await end()
      await options.postDelete?.()
    },
    replace: (defaults) => ({
      performActualSave(isNew) {
        isUnfinished ||= isNew
        return isNew
          ? entityService.create(screen.address, completed(record))
          : entityService.update(screen.address, completed(record))
      },
      ...options.replace?.(defaults),
    }),
  })
  const { record } = screen

  // Any other stored record leaves alone what is being typed in a new one of the same employee.
  const draft =
    options.draft && (screen.isNew || isUnfinished)
      ? useHealthDraft(options.draft, () => screen.beingEdited && (screen.isNew || isUnfinished))
      : undefined
  draft?.keep('', () => ({ address: screen.address, edits: [screen.keptEdit()] }))
  async function finish(): Promise<void> {
    await screen.edit()
    for (const edit of await draft!.read<Kind>('')) draft!.layOver(edit, screen.continueEdit)
  }
  if (isUnfinished) void attempt(finish)

  const doctors = useRead(
    () => !mayComplete && !withoutPhysician && (record.companyRef ?? employee().companyRef)?._id,
    async (companyId): Promise<EntityReference[]> => {
      const company = { _id: companyId, ownerId: record.ownerId ?? employee().ownerId }
      const found = await healthDataStateService.getDoctorsForCompany(company)
      return found.map((doctor) => createReference(doctor, 'MANAGING_USER'))
    },
  )
  screen.needs(doctors, () => screen.isNew && !record.assigneeRefs?.length)
  // Where a company has one physician there is nothing to choose.
  watch(
    () => doctors.data,
    (found) => {
      if (screen.isNew && found?.length === 1 && !record.assigneeRefs?.length)
        record.assigneeRefs = [...found]
    },
  )

  const subRecords = shallowReactive(new Map<HealthPart, SubRecord>())
  const shared = shallowReactive({
    permits: [] as readonly PermitDecision[],
    impliedTests: [] as readonly TestFlag[],
    isSummaryOpen: false,
    givenAnswers: undefined as Health['givenAnswers'],
  })

  /** The result before a denied permit restricted it; missing once the user has chosen another. */
  let unrestricted: { result?: AssessmentResult } | undefined
  function setResult(result: AssessmentResult | undefined): void {
    record.result = result
    options.decided?.(result)
  }
  function decideByPermits(permits: readonly PermitDecision[]): void {
    if (!screen.beingEdited) return
    const result = resultWithPermits(record.result, permits)
    if (result !== record.result) {
      unrestricted = { result: record.result }
      myalert('pop-info', t('FORMS.EXAMINATION_RESULT_CHANGE_ALERT'))
      setResult(result)
    } else if (unrestricted && result === 'RESTRICTED' && !isAnyDenied(permits)) {
      myalert('pop-info', t('HEALTH_RECORD.RESULT_TAKEN_BACK'))
      setResult(unrestricted.result)
      unrestricted = undefined
    }
  }

  return {
    screen,
    record,
    completionRight,
    doctors,
    mustNameDoctor: !mayComplete && !withoutPhysician,
    get employee() {
      return employee()
    },
    get isCompleted() {
      return !screen.isNew && record.state === 'COMPLETED' && (!isWhole || isWhole(record))
    },
    get saveLabel() {
      if (!completionRight) return undefined
      return healthDataStateService.getDataStateOwnerSaveButtonName(record, user, completionRight)
    },
    part: (name) => ({
      order: 10 * ((parts.includes(name) ? parts.indexOf(name) : parts.length) + 1),
      name: t(`HEALTH_RECORD.PARTS.${name}`),
    }),
    isShown: (part) => options.isShown?.(part, record) ?? true,
    subRecords,
    addSubRecord(part, subRecord) {
      subRecords.set(part, subRecord)
      onScopeDispose(() => subRecords.delete(part), true)
    },
    createReference() {
      const reference = createReference(record)
      // Without a connection the server hasn't named it yet, and a reference without a name is shown as its own row.
      if (!reference.uniqueName) reference.name ??= typeInfo.getNameOfOne(reference.type)
      return reference
    },

    get givenAnswers() {
      return shared.givenAnswers
    },
    set givenAnswers(answers) {
      shared.givenAnswers = answers
    },

    draft,
    onGone: (action) => void endings.push(action),

    get permits() {
      return shared.permits
    },
    announcePermits: (permits) => void (shared.permits = [...permits]),
    decide(result) {
      unrestricted = undefined
      setResult(result)
    },
    decideByPermits,
    get impliedTests() {
      return shared.impliedTests
    },
    implyTests: (flags) => void (shared.impliedTests = [...flags]),
    get isSummaryOpen() {
      return shared.isSummaryOpen
    },
    showSummary: (isOpen) => void (shared.isSummaryOpen = isOpen),
    get steps() {
      // Whichever section has loaded first.
      return offeredSteps
        .toSorted((one, other) => stepOrder.indexOf(one.of) - stepOrder.indexOf(other.of))
        .flatMap(({ steps }) => steps())
    },
    offerSteps(steps, of) {
      const offer = { steps, of }
      offeredSteps.push(offer)
      onScopeDispose(() => offeredSteps.splice(offeredSteps.indexOf(offer), 1), true)
    },

    async storeAgain() {
      await screen.sendRecord(() => entityService.update(screen.address, completed(record)))
    },
    async readAgain() {
      const now = await entityService.findById<Kind>(screen.address, record._id)
      if (!now) return
      if (screen.beingEdited) record.ministerySendState = now.ministerySendState
      else takeOver(now)
    },
  }
}
