/*
 * Holds the state and actions of the page of a walk-in examination. The shared health record does
 * the loading and saving of the examination and its parts, while this code adds where to go
 * afterwards, the incident after an accident and the printing of the sick leave. A first save
 * leads to the saved page with `justSaved`; there, if no incident exists, a delayed question
 * offers to make one. The same `makeIncident` serves that question and the page itself.
 */
import { computed, onScopeDispose, reactive, watch } from 'vue'
import { pageContext } from '@/core/context'
import type { Incident } from '@/features/incidents'
import { openReport, reportAddress } from '@/framework/documents/print/reportFile'
import { attempt, entityService, page, t, useRead } from '@/framework/recordScreen'
import { forgetParams, useNavigation, useState } from '@/framework/router/router'
import { clock } from '@/ui/clock'
import { confirm } from '@/ui/dialogs/dialogs'
import { usePause } from '@/ui/dialogs/pause'
import { adHocExaminationClass, type Examination } from '../examination/examination'
import { type ExaminationFormProps, examinationToSend } from '../examination/examinationForm'
import { useHealthRecord } from '../healthRecord/useHealthRecord'
import { createIncidentFromExam } from './incidentFromExam'

const accident = 'OCCUPATIONAL_ACCIDENT'
/** The page is looked at first. */
const offerDelay = 2000

/** A walk-in examination; after an accident an incident can be made from it. */
export function useWalkInExamination(props: ExaminationFormProps) {
  const { employee } = props
  // Later reads go through this proxy, so changes made in the form reach the computed values
  // below.
  const examination = reactive(props.examination)
  // The company of the examination goes before that of the page; without either, cancelling leads
  // to the general list.
  const companyId = (examination.companyRef ?? pageContext.company)?._id
  const toEmployee = () => ({ state: 'employee.main', params: { employeeId: employee._id } })

  // `justSaved` in the address is one of the conditions of the offer below, so dropping it here
  // would silence the question.
  const toSaved = ({ _id }: Examination) => ({
    state: 'employee.examination.policlinic',
    params: { employeeId: employee._id, examinationId: _id, justSaved: 'true' },
  })

  const health = useHealthRecord<Examination>({
    address: 'examination',
    record: () => examination,
    props,
    employee: () => employee,
    completionRight: 'EXAMINATION_POLICLINIC_COMPLETE',
    parts: ['report', 'prescription', 'referral', 'tests', 'vitals'],
    draft: { prefix: props.draftPrefix, isContinued: props.isContinued },
    toSend: (record) => examinationToSend(record, employee),
    after: {
      create: toSaved,
      // Its first save was cut short.
      ...(props.isContinued && { update: toSaved }),
      cancelNew: () =>
        companyId
          ? { state: 'company.list.examination-policlinics', params: { companyId } }
          : { state: 'examination-policlinics' },
      delete: toEmployee,
    },
  })
  const { record, screen } = health

  // Asks for the other walk-in examinations of this employee only where a cut-short first save is
  // continued.
  const others = useRead(
    () => !!props.isContinued,
    () =>
      entityService.queryList<Examination>('examination', {
        employeeIds: [employee._id],
        classes: [adHocExaminationClass],
      }),
  )

  const mayMakeIncident = page.user!.isModuleEnabled('INCIDENT_FROM_EXAM')
  // The key is the id, and only for a stored examination after an accident. Another reason or a
  // new record gives a falsy key, so there is nothing to ask for.
  const incidents = useRead(
    () => !screen.isNew && record.examinationReason === accident && record._id,
    (id) => entityService.queryList<Incident>('incident', { stemmingEntityRefIds: [id] }),
  )
  // While the answer is still out, `data` is undefined and this is false, so no incident is
  // offered on a guess.
  const lacksIncident = computed(() => mayMakeIncident && incidents.data?.length === 0)

  // Does nothing until a timer is set, so it can be called at any time.
  let stopOffer = () => {}
  async function makeIncident(): Promise<void> {
    stopOffer()
    // A colleague may have made it since, or the answer to it was lost.
    await incidents.reload()
    // Judged again after the reload, which prevents a second incident for the same examination.
    if (!lacksIncident.value) return
    await createIncidentFromExam(health, (incident) => {
      // The new entry makes `lacksIncident` false, which also ends the offer.
      incidents.data = [...(incidents.data ?? []), incident]
    })
  }

  const atPause = usePause()
  const state = useState()
  const { isLeft } = useNavigation()
  // Evaluated again at the pause, so the question is dropped if an incident has turned up
  // meanwhile.
  const isOfferDue = () => lacksIncident.value && !!screen.justSaved && !!state.params.justSaved
  async function offerIncident(): Promise<void> {
    const wanted = await confirm({
      when: atPause(isOfferDue),
      title: t('BOOTBOX.EXAMINATION.INCIDENT_FROM_EXAM_TITLE'),
      message: t('BOOTBOX.EXAMINATION.INCIDENT_FROM_EXAM_MESSAGE'),
      confirmLabel: t('ACTIONS.CREATE'),
      confirmStyle: 'success',
      cancelLabel: t('ACTIONS.NOT_NOW'),
    })
    // Whoever comes back to this page has answered.
    if (!isLeft()) forgetParams('justSaved')
    if (wanted) await makeIncident()
  }
  // Each change cancels the timer that runs, so at most one question is waiting. It comes 2000 ms
  // after the conditions are met.
  watch(isOfferDue, (isDue) => {
    stopOffer()
    if (isDue) stopOffer = clock.after(offerDelay, () => void attempt(offerIncident))
  })
  // Without this the question could appear after the page is gone.
  onScopeDispose(() => stopOffer())

  /** Where the sick leave can be printed; empty until it is completed. */
  const report = computed(() => {
    // The address needs the id of a stored report, so a new one gives an empty string even on a
    // completed examination.
    const part = health.subRecords.get('report')
    return health.isCompleted && part?.isPresent && !part.screen.isNew
      ? reportAddress('examinationReport', 'pdf', part.record._id)
      : ''
  })
  health.offerSteps(
    () => [
      {
        name: 'EXAMINATION_REPORT.ACTIONS.PRINT',
        // The address is read at the click, not when the steps are built.
        click: () => openReport(report.value),
        hidden: !report.value,
      },
      {
        name: 'ACTIONS.SEND_REPORT',
        sendMail: report.value,
        module: 'SEND_WITH_MAILHEALTH',
        hidden: !report.value,
      },
    ],
    'report',
  )

  return { health, others, incidents, lacksIncident, makeIncident, report }
}
