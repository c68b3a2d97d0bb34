/*
 * Ties the name of each kind of cell to the renderer that turns a value into what the cell shows.
 * Some renderers are put together here from factories such as `dateIn`, `quantity`, `label` and
 * `lookUp`, while others come ready from the `kinds` modules. A renderer is called with the value,
 * the purpose (`display`, `sort`, `filter`), the row and the column's binding, and answers for
 * that purpose. The table is built once, when the module loads, so all cells of a kind share one
 * renderer and whatever its closure keeps, such as the indexes of a `lookUp`.
 */
import { showNumber } from '@/core/i18n/numberFormat'
import type { EntityReference } from '@/core/records/types'
import {
  age,
  dateFormat,
  dateFormatWithIndefinite,
  dateWithTime,
  dayFormat,
  milliToMinute,
} from '@/framework/formats'
import { codeText, t } from '@/ui/translate'
import { dateIn, label, lookUp, namedLabel, quantity, yesNo } from './factories'
import * as health from './kinds/health'
import { helpVideo } from './kinds/helpVideos'
import { historyChange, historyIndex, historyValue } from './kinds/history'
import * as labels from './kinds/labels'
import * as people from './kinds/people'
import * as records from './kinds/records'
import { storedFile } from './kinds/storedFiles'
import * as tasks from './kinds/tasks'
import { unitLink } from './kinds/unitLinks'
import * as values from './kinds/values'
import { recordLink, type RecordLinkOptions, referenceLink } from './recordLinks'
import type { RendererKind } from './rendererKind'

/**
 * Eight hours in milliseconds, so the durations divided by it have to be in milliseconds too. For
 * example, 43,200,000 ms is twelve hours and gives 43,200,000 / 28,800,000 = 1.5 days.
 */
const workingDay = 8 * 3_600_000

/** For records whose pages have this path and their id. */
const pageBelow = <Row extends object>(path: string, options?: RecordLinkOptions<Row>) =>
  recordLink<Row>({ address: (id) => [path, id], ...options })

/**
 * What a contract's row may offer as its name; both fields are optional, so the link has to cope
 * with neither being there.
 */
interface Numbered {
  name?: string
  uniqueName?: string
}
/**
 * The two ids that make up the address of a process. A row may lack either of them, and then there
 * is no address.
 */
interface ProcessRow {
  companyId?: string
  processInstanceId?: string
}
/**
 * Ids that reach the `unitLink` callbacks as their second argument, beside the unit itself. Owners
 * and organisational units are added after the unit's own id: unit `b` with `ownerIds: ['a']`
 * gives `['b', 'a']`. A `containerId` replaces the unit's id instead of joining it. Each has a
 * default, so a query without them is about the unit alone.
 */
interface CompanyQuery {
  ownerIds?: string[]
  orgUnitIds?: string[]
  containerId?: string
}

/**
 * `satisfies` checks the entries but keeps the exact keys in the type, which an annotation with
 * `Record<string, …>` would lose. `never` for value and row lets renderers with differing
 * parameter types stand side by side. Kinds that look alike differ in what a missing value gives:
 * `DATE` shows the general empty cell and `SORTDATE` an empty text, just as `YESNOUNDEFINED` and
 * `YESNO` do. `DATE_W_UNLIMITED` is searched by `dayFormat`, though it is shown in another format.
 */
export const builtInKinds = {
  // Dates, times and durations
  // The day on which something happened; its time isn't shown.
  DATE: dateIn(dateFormat),
  SORTDATE: dateIn(dateFormat, { empty: '' }),
  // Dates that are entered without a time.
  DAY: dateIn(dayFormat),
  SORTDAY: dateIn(dayFormat, { empty: '' }),
  DATE_W_UNLIMITED: dateIn(dateFormatWithIndefinite, { searched: dayFormat }),
  DATETIME: dateIn(dateWithTime),
  DATETIME_SORT: dateIn(dateWithTime),
  AGE: quantity(age),
  DURATION: quantity(milliToMinute),
  DATEDIFF_WORKINGHOURS: quantity((duration) => `${showNumber(duration / workingDay)} ${t('DAY')}`),
  DATEDIFF_START_END_TIME: values.minutesBetween,
  TIMEUNTILCERTIFICATEEXPIRE: values.certificateExpiry,

  // Texts, numbers and amounts
  STRING: values.text,
  INTERNAL_UNIQUENAME: values.text,
  STRING_WITH_LINEBREAK: values.textWithLines,
  URLSTRING: values.webAddress,
  INTEGER: values.integer('0'),
  INTEGER_NULLABLE: values.integer(''),
  PERCENTAGE: values.percentage,
  TL: quantity((amount) => `${values.wholeAmount(amount)} TL`),
  AUDIT: records.auditTotal,

  // Flags
  BOOLEAN: values.isTrue,
  BOOLEAN_ICON: values.answerStatus,
  YESNO: yesNo({ empty: '' }),
  YESNOUNDEFINED: yesNo(),
  ISNOTNULL: values.isNotNull,
  EXISTS: values.exists,
  PRIVACY: values.confidentiality,

  // Codes with texts of their own
  DEPENDENCY_STATUS: label('FORMS.DEPENDENCY_STATUS'),
  MEMBER_ROLE: label('EMPLOYEE_GROUPS'),
  REGISTRATIONTYPE: label('IMPORT.EMPLOYEE_REGISTRATIONTYPE.NAME'),
  CHANNEL: label('REPORT.CHANNEL', { empty: '' }),
  ORIGIN: label('REPORT.ORIGIN', { empty: '' }),
  HEALTHDATA_STATE: label('FORMS.HEALTHDATA_STATE.STATES', {
    tones: { COMPLETED: 'success', AWAITING_COMPLETION: 'warning' },
  }),
  PROHIBITION_STATE: label('FORMS.PROHIBITION_STATE.STATES', {
    tones: { NOT_PROHIBITED: 'success', PROHIBITED: 'error' },
  }),
  PRIORITY: labels.priority,
  PAYMENT_RECURRAL: labels.paymentRecurrence,
  RESOURCETYPE: labels.documentType,
  CLASS_NAME: records.recordClass,

  // Codes that features name
  PERSISTENCE_OPERATION: namedLabel('persistenceOperation'),
  EMPLOYEE_CONTENT_TRANSITION_STATE: namedLabel('employeeContentTransitionState'),
  CONTRACT_STATE: namedLabel('contractState'),
  PANDEMIC_STATE: namedLabel('pandemicState'),
  PANDEMIC_JOURNAL_CLASS: namedLabel('pandemicJournalEntryClass'),
  EMPLOYEE_FORM_SERIOUSNESS: namedLabel('employeeFormSeriousnessType'),
  MEDULA_STATE: namedLabel('medulaState'),
  TASKSTATE: tasks.taskState,
  COMMAND_REQUEST_APPROVAL_STATE: labels.approvalState,

  // People and their health
  GENDER: labels.gender,
  BLOOD_TYPE: labels.bloodType,
  ROLE: people.userRoles,
  WORK_DEDICATON: people.workDedication,
  TRAINER: people.trainer,
  EMPLOYEE: pageBelow<EntityReference>('employee', {
    // A name counts only together with an `_id`; a row that has just a name gives undefined here.
    name: ({ _id, name }) => (_id ? name : undefined),
    onlyNamed: true,
  }),
  EMPLOYEE_PROP: lookUp({ text: ({ _id }) => codeText(`EMPLOYEE.PROPERTIES.${_id}`) }),
  BMI_TYPE_WEIGHT: health.bmiWithType,
  BMI_SCORE: health.bmiScore,
  BMI_TYPE: health.bmiType,
  EXAMINATION_RESULT: labels.examinationResult,
  EXAMINATION_REASON: labels.examinationReason,
  EXAMINATION_DIAGNOSIS: health.diagnoses,
  EXAMINATION_PORTEUR: health.suitability('PORTEUR', 0),
  EXAMINATION_HEIGHT: health.suitability('HEIGHT_RELATED', 1),
  MEDICAL_TEST: lookUp(),
  MEDICAL_DIAGNOSIS: lookUp(),
  DRUG: lookUp({ by: ['_id', 'stockId', 'stockableRef._id'] }),

  // Places
  COUNTRY: unitLink(
    ({ _id }) => ({ countryIds: [_id] }),
    ({ englishName }) => englishName,
  ),
  MANAGINGENTITY: unitLink(({ _id }, { ownerIds = [] }: CompanyQuery) => ({ ownerIds: [_id, ...ownerIds] })),
  COMPANYCONTAINER: unitLink(({ _id }, { containerId = _id }: CompanyQuery) => ({
    companyContainerIds: [containerId],
  })),
  ORGUNIT: unitLink(({ _id }, { orgUnitIds = [] }: CompanyQuery) => ({ orgUnitIds: [_id, ...orgUnitIds] })),

  // References to any record
  ENTITY_RELATION: referenceLink(),
  ENTITY_RELATION_WITH_TYPE: referenceLink({ withType: true }),
  ENTITY_UNIQUENAME: records.uniqueNameLink,
  RELATED_ENTITY: records.relatedEntity,
  REQUIREMENT_STRATEGY: records.requirementStrategy,
  COMPANY_CAPACITY_REPORT: records.capacities,
  INDENTURE_JOBREF: records.contractJobs,

  // Records by their ids
  TASK: tasks.task,
  TASKCOMPLETION: tasks.taskCompletion,
  TASKCOMPLETIONDATE: tasks.taskCompletionDate,
  CONTRACT: pageBelow<Numbered>('contract', {
    // The row's own name comes first, then the number in the reference, then the number in the
    // row. `||` also passes over empty texts: a row with `name: ''` and number `C-2`, whose
    // reference has `C-1`, is called `C-1`.
    name: (row, reference) => row.name || reference.uniqueName || row.uniqueName,
    maxLength: 500,
  }),
  REMINDER: recordLink({ address: null, onlyNamed: true }),
  MANAGING_ENTITY: pageBelow('managing-entity', { names: 'ManagingEntity', onlyNamed: true }),
  MANAGING_USER: pageBelow('user', { names: 'ManagingUser', onlyNamed: true }),
  PROCESS_DEFINITION: recordLink<ProcessRow>({
    // The process is addressed through its company and its instance, so the id of the definition
    // goes unused. Company `c1` with instance `p1` gives `company`, `c1`, `process`, `p1`; if
    // either is absent or empty, the address is undefined.
    address: (_id, { companyId, processInstanceId }) =>
      companyId && processInstanceId ? ['company', companyId, 'process', processInstanceId] : undefined,
    names: 'ProcessDefinition',
    onlyNamed: true,
  }),
  PHARMADRUG: pageBelow('drug'),
  ADVERSEREACTION: pageBelow('adverse-reaction'),
  PHARMA_SYSTEMMAINFILE: pageBelow('system-main-file'),
  PHARMA_PRESCRIPTION: pageBelow('pharma-prescription'),
  PERIODIC_REPORT: pageBelow('periodic-report'),

  // Forms, files and videos
  FORM_TEMPLATE: recordLink<{ _id?: string }>({
    // Two ids are needed here: the one of the link, then the row's own. The default keeps the path
    // at three parts when the row has no `_id`.
    address: (id, { _id = '' }) => ['form', id, _id],
    // Gives no name whatever the row holds, unlike the callbacks of `EMPLOYEE` and `CONTRACT`.
    name: () => undefined,
    onlyNamed: true,
  }),
  FILLED_FORM: records.filledForms,
  RESOURCE: storedFile(),
  RESOURCE_LAZY: storedFile({ lazy: true }),
  RESOURCE_WITH_VIEW_ONLY: storedFile({ viewOnly: true }),
  VIDEO: helpVideo,

  // The history of a record
  ENTITY_HISTORY_CHANGE: historyChange,
  ENTITY_HISTORY_FROM: historyValue('fromValue'),
  ENTITY_HISTORY_TO: historyValue('toValue'),
  ENTITY_HISTORY_INDEX: historyIndex,
} satisfies Record<string, RendererKind<never, never>>
