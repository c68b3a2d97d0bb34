/*
 * Checks the text, and where given the sort value, filter value and link, that the renderer kinds
 * listed here make of a cell. The table `kinds` is flattened into one test per case, which is
 * handed to `checkCell`. The kinds that tell of a history entry are tested apart, because three of
 * them read the same row and a fourth needs the whole list. All tests rely on the setup that runs
 * first: English texts, a fixed clock, labels for states and a description of risks.
 */
import { beforeAll, expect, it, vi } from 'vitest'
import { labelService } from '@/framework/modules/labels'
import { clock } from '@/ui/clock'
import { textOf } from '@/ui/html'
import { useRealTexts } from '@/ui/testTexts'
import { describeRisksWith } from './kinds/history'
import { type KindName, rendererService } from './rendererService'
import { type Cases, checkCell } from './testCells'

/**
 * Text with a time but no offset is read as local time, a date alone as midnight UTC. An explicit
 * offset fixes the moment everywhere: midnight of 1 March at +04:00 is still 28 February in UTC,
 * yet the certificate case expects 01.03.2028, the day that was meant.
 */
const at = (text: string) => new Date(text).getTime()
/**
 * Durations are in milliseconds and sort by them, whatever unit is shown. 90 minutes read '90',
 * and 720 minutes are 12 hours, which at 8 working hours a day make '1,5 days'. From minute 1 to
 * minute 62.9 are 61.9 minutes, shown as 61 because the rest is cut off and not rounded.
 */
const minute = 60_000
/**
 * The placeholder for a missing value. Not every kind uses it: null gives this text for DATE but
 * an empty one for STRING, and where a case lists `sort` or `filter` for it, these are empty or 0,
 * not the placeholder.
 */
const none = 'Not specified'

// The tables below are built while the file loads, before this runs. They can hold fixed values
// only, nothing that depends on the loaded texts or the mocked clock.
beforeAll(async () => {
  await useRealTexts('en')
  // Ages and remaining times would change from day to day without a fixed clock. Someone born on
  // 16 March 1960 is still 65 on this 15 March and turns 66 the day after.
  vi.spyOn(clock, 'now').mockReturnValue(at('2026-03-15T12:00'))
  // Lends the texts of task states to the name `contractState`, which the history test passes as
  // `stateLabels`; that is how 'OPEN' becomes 'Open' there.
  labelService.register({ contractState: { prefix: 'TASK.STATE' } })
  // Scores above 9 get a word and others undefined, so that both ways are covered: in the history
  // below 12 reads 'High', while 4 falls back to the number itself.
  describeRisksWith(({ riskScore = 0 }) => (riskScore > 9 ? 'High' : undefined))
})

/**
 * The time of day matters: DATE leaves it out of the text and DATETIME shows it, but both sort by
 * the full value.
 */
const may = at('2026-05-05T09:07')
/**
 * DATE_W_UNLIMITED shows this day as 'No end date' but still filters by 31.12.2099, whereas a day
 * in 2050 is shown as it is. TASKCOMPLETIONDATE has no such rule and prints the date.
 */
const far = at('2099-12-31')
/**
 * For kinds that treat null and an empty string alike. Where the two differ they are listed one by
 * one, as in TASKCOMPLETION, where an empty string means 'Open' and only null is not specified.
 */
const empties: Cases = [
  [null, none],
  ['', none],
]
/**
 * Serves as the cell and also as the row. An id alone takes its name from a row that is the
 * employee or from the field in `nameSource`; a row that is merely named 'A course' gives no name.
 * A reference keeps its own name, whatever the row says.
 */
const reference = { type: 'EMPLOYEE', _id: 'e1', name: 'Deniz' }
const toEmployee = { link: '#/employee/e1' }

/**
 * A case holds the value of the cell, the expected text and, where needed, the `row` and `binding`
 * to render with and the `sort`, `filter` and `link` to expect. Some kinds take their result from
 * the row, so their value may be null or a mere 1. Numbers are chosen at the edges: a BMI of
 * 24.999 is printed as 25,00 but still classed as normal weight, since the class follows the
 * unrounded value, and 40 is the first of class III. Amounts are cut, not rounded: 1234.56 reads
 * '1.234 TL'.
 */
const kinds: Partial<Record<KindName, Cases>> = {
  DATE: [
    [may, '05.05.2026', { sort: may }],
    [null, none, { sort: '', filter: '' }],
  ],
  SORTDATE: [
    [may, '05.05.2026', { sort: may }],
    [0, ''],
  ],
  DATE_W_UNLIMITED: [
    [far, 'No end date', { sort: far, filter: '31.12.2099' }],
    [at('2050-12-31'), '31.12.2050', { sort: at('2050-12-31') }],
  ],
  DATETIME: [[may, '05.05.2026 09:07', { sort: may }]],
  AGE: [
    [at('1960-03-16'), '65', { sort: at('1960-03-16'), filter: 65 }],
    [null, none, { sort: '' }],
  ],
  DURATION: [[90 * minute, '90', { sort: 90 * minute, filter: 90 }]],
  DATEDIFF_WORKINGHOURS: [[720 * minute, '1,5 days', { sort: 720 * minute }]],
  DATEDIFF_START_END_TIME: [
    [null, '61', { row: { startTime: minute, endTime: 62.9 * minute }, sort: 61, filter: 61 }],
    [1, '', { row: { startTime: minute } }],
  ],
  TIMEUNTILCERTIFICATEEXPIRE: [
    [
      null,
      'in 2 months (05.05.2026)',
      { row: { certificationDate: at('2024-05-05') }, sort: at('2024-05-05') },
    ],
    [
      'typed in Baku',
      'in 2 years (01.03.2028)',
      { row: { certificationDate: at('2026-03-01T00:00+04:00') }, sort: at('2026-03-01T00:00+04:00') },
    ],
    [may, none, { sort: '' }],
  ],
  TASKCOMPLETIONDATE: [
    [1, '05.05.2026', { row: { state: 'Open', dueDate: may, endTime: far }, sort: may }],
    [1, '31.12.2099', { row: { state: 'Completed', dueDate: may, endTime: far }, sort: far }],
    [0, none, { row: { state: 'Open', dueDate: may }, sort: '', filter: '' }],
  ],

  STRING: [
    ['<b>', '<b>'],
    [null, ''],
  ],
  STRING_WITH_LINEBREAK: [
    ['a\n<b>', 'a\n<b>'],
    [null, none, { sort: '', filter: '' }],
  ],
  URLSTRING: [
    ['https://a.example/?b=1&c="', 'https://a.example/?b=1&c="', { link: 'https://a.example/?b=1&c="' }],
    ['javascript:alert(1)', 'javascript:alert(1)'],
    [' JavaScript:alert(1)', ' JavaScript:alert(1)'],
  ],
  INTEGER: [
    [0, '0', { sort: 0, filter: 0 }],
    [null, '0', { sort: 0, filter: 0 }],
  ],
  INTEGER_NULLABLE: [
    [0, '0', { sort: 0, filter: 0 }],
    [null, '', { sort: 0, filter: 0 }],
  ],
  PERCENTAGE: [
    [12, '12%', { sort: 12, filter: 12 }],
    [null, '0 %', { sort: 0, filter: 0 }],
  ],
  TL: [[1234.56, '1.234 TL', { sort: 1234.56 }]],
  AUDIT: [
    [
      1,
      ' 1.234',
      {
        row: { totalAmount: 1234.5, companyRef: { _id: 'c 1' } },
        sort: 1234.5,
        filter: 1234.5,
        link: '#/company/c%201/audit',
      },
    ],
    [0, none],
  ],

  BOOLEAN: [['true', 'Yes'], [true, 'Yes'], [false, 'No'], ['TRUE', 'No'], ...empties],
  BOOLEAN_ICON: [['yes', 'Yes'], [true, 'Yes'], ['unknown', 'Unknown'], [false, 'No'], ...empties],
  YESNOUNDEFINED: [[1, 'Yes'], ['FALSE', 'No'], ['UNKNOWN', 'Unknown'], ['X', 'X'], ...empties],
  YESNO: [
    ['1', 'Yes'],
    [null, ''],
  ],
  ISNOTNULL: [
    [0, 'No'],
    [[], 'No'],
    [{}, 'Yes'],
    ['a', 'Yes'],
  ],
  EXISTS: [[[1], 'Var'], [{}, 'Yok'], [[], 'Yok'], ['a', 'Var'], ...empties],
  PRIVACY: [
    ['x', 'Confidential'],
    [null, 'Not confidential'],
  ],
  TASKCOMPLETION: [
    ['Completed', 'Completed', { sort: 1 }],
    [1, 'Completed', { sort: 1 }],
    ['', 'Open', { sort: 0 }],
    [false, 'Open', { sort: 0 }],
    [null, none],
  ],

  PRIORITY: [['URGENT', 'Önemli'], ['X', ''], ...empties],
  BLOOD_TYPE: [['O_POS', '0 Rh(+)'], ['X', none], ...empties],
  RESOURCETYPE: [
    ['.Note', 'Not', { row: { resourceCategoryRef: { _id: 'RC90' } } }],
    ['.BinaryResource', 'Şablon', { row: { resourceCategoryRef: { _id: 'RC90' } } }],
    [null, 'Doküman'],
    ['.Other', none],
  ],
  CONTRACT_STATE: [['OPEN', 'Open'], ...empties],
  COMMAND_REQUEST_APPROVAL_STATE: [
    ['DONE', 'Done', { row: { _class: 'x.command.approval.Request' } }],
    ['DONE', '', { row: { _class: 'x.command.Request' } }],
  ],
  CLASS_NAME: [
    [{ _class: 'com.halvestor.tulan.model.employee.Employee' }, 'Employees'],
    ['com.example.Ghost', 'Ghost'],
  ],

  GENDER: [
    ['FEMALE', 'Female'],
    ['X', none],
  ],
  ROLE: [
    [['DOCTOR', 'DEFAULT_USER', 'COORDINATOR'], 'Workplace physician, Coordinator'],
    [{ a: 'DOCTOR' }, 'Workplace physician'],
    [['DEFAULT_USER'], '', { row: { type: '.LimitedUser' } }],
    [[], 'Limited user', { row: { type: '.LimitedUser' } }],
  ],
  WORK_DEDICATON: [
    [{ _class: '.PartTimeWorkDedication', totalMinutesPerMonth: 90 }, 'Part time (90 minutes a month)'],
    [{ _class: '.Other' }, none],
  ],
  TRAINER: [
    [{ type: 'MANAGING_USER', _id: 'u1', name: 'Ada' }, 'Ada', { link: '#/user/u1' }],
    [{ type: 'OTHER', _id: 'u1', name: 'Ada' }, 'Ada'],
  ],
  EMPLOYEE: [
    [reference, 'Deniz', toEmployee],
    ['e1', 'Deniz', { row: reference, ...toEmployee }],
    ['e1', 'Can', { row: { entityName: 'Can' }, binding: { nameSource: 'entityName' }, ...toEmployee }],
    ['e1', none, { row: { name: 'A course' } }],
    [reference, 'Deniz', { row: { name: 'A course' }, binding: { nameSource: 'name' }, ...toEmployee }],
  ],
  BMI_TYPE_WEIGHT: [
    [24.999, '25,00 (Normal weight)', { sort: 24.999 }],
    [null, '', {}],
  ],
  BMI_TYPE: [
    [18.5, 'Normal weight', { sort: 18.5 }],
    [39.99, 'Obese, class II', { sort: 39.99 }],
    [40, 'Obese, class III', { sort: 40 }],
  ],
  EXAMINATION_RESULT: [
    [null, 'Fit for work', { row: { result: 'MAYWORK' } }],
    ['MAYWORK', ''],
  ],
  EXAMINATION_REASON: [
    [null, 'Pregnancy', { row: { result: 'MAYWORK', examinationReason: 'PREGNANCY' } }],
    [null, '', { row: { examinationReason: 'PREGNANCY' } }],
    [1, none],
  ],
  EXAMINATION_DIAGNOSIS: [
    [
      [
        { _id: 'J45', name: 'Asthma', diagnosis: { diagnosisSource: 'ICD10' } },
        { diagnosisSource: 'ICD10', diagnosisRef: { _id: 'I10', name: 'Hypertension' } },
        { diagnosisRef: { _id: 'x', name: 'Cough' } },
      ],
      '(J45) - Asthma, (I10) - Hypertension, Cough',
    ],
    [{ diagnosis: {} }, 'Row', { row: { name: 'Row' } }],
  ],
  EXAMINATION_HEIGHT: [
    [[{}, { reportType: 'HEIGHT_RELATED', approved: false }], 'Uygun değil'],
    [[{}, { reportType: 'HEIGHT_RELATED', approved: true }, {}], ''],
  ],
  DRUG: [
    [
      's1',
      'Iodine',
      { binding: { list: [{ _id: 'd1', name: 'Iodine', stockableRef: { _id: 's1' } } as never] } },
    ],
    [undefined, '', { binding: { list: [{ _id: 'd1', name: 'Iodine' }] } }],
    ['s1', '', { binding: { list: () => undefined } }],
  ],
  EMPLOYEE_PROP: [['pregnant', 'Pregnant', { binding: { list: { pregnant: { _id: 'pregnant' } } } }]],

  COUNTRY: [
    [
      { _id: '792', englishName: 'A & B' },
      'A & B',
      {
        link: '#/unit-home?regionName=A%20%26%20B&regionCode=792&companyQuery=%7B%22countryIds%22%3A%5B%22792%22%5D%7D',
      },
    ],
  ],
  MANAGINGENTITY: [
    [
      { _id: 'm1', name: 'North' },
      'North',
      {
        row: { ownerIds: ['m2'] },
        link: '#/unit-home?regionName=North&regionCode=m1&companyQuery=%7B%22ownerIds%22%3A%5B%22m1%22%2C%22m2%22%5D%7D',
      },
    ],
  ],

  ENTITY_RELATION: [
    [{ type: 'TASK', _id: 't1', uniqueName: 'T1' }, 'T1 ', { sort: 'T1', filter: 'T1', link: '#/task/t1' }],
  ],
  ENTITY_RELATION_WITH_TYPE: [
    [reference, 'Deniz\nEmployees', { sort: 'Deniz', filter: 'Deniz', ...toEmployee }],
  ],
  ENTITY_UNIQUENAME: [
    ['T1', 'T1', { row: { type: 'TASK', _id: 't1', uniqueName: 'T1' }, link: '#/task/t1' }],
    ['T1', 'T1', { row: { type: 'GHOST', _id: 't1', uniqueName: 'T1' } }],
    ['T1', 'T1', { row: { _class: 'TASK', _id: 't1', uniqueName: 'T1' }, link: '#/task/t1' }],
  ],
  RELATED_ENTITY: [
    [{ _id: 'a', uniqueName: 'N1' }, 'N1'],
    [{ _id: 'a b', uniqueName: 'N1', typeInfo: { href: 'ncr' } }, 'N1', { link: '#/ncr/a%20b' }],
    [
      {
        _id: 'a',
        type: 'com.halvestor.tulan.model.form.FormInputItem',
        uniqueName: 'N1',
        typeInfo: { href: 'form//x?y=1' },
      },
      'N1',
      { link: '#/form//x?y=1' },
    ],
  ],
  REQUIREMENT_STRATEGY: [
    [{ dynamicGroupRefs: [], stdGroupSpecRef: reference }, 'Deniz', { filter: 'Deniz', ...toEmployee }],
    [null, 'All employees', { row: { requirementStrategy: { _class: '.AllEmployees' } } }],
    [null, none],
  ],
  INDENTURE_JOBREF: [
    [[{ jobRef: { name: 'Safety' } }, { jobRef: { name: 'Health' } }], 'Safety\nHealth'],
    [[], ''],
  ],
  TASK: [
    ['t1', 'Roof', { row: { taskName: 'Roof', state: 'Open' }, link: '#/task/t1' }],
    [{ _id: 't1', name: 'Roof' }, 'Roof', { row: { name: 'Fall', state: 'Closed' }, link: '#/task/t1' }],
    ['t1', none],
  ],
  CONTRACT: [
    ['c1', 'K-1', { row: { uniqueName: 'K-1' }, link: '#/contract/c1' }],
    [{ _id: 'c1', uniqueName: 'K-2' }, 'K-2', { row: { uniqueName: 'K-1' }, link: '#/contract/c1' }],
  ],
  REMINDER: [
    ['r1', 'Call', { row: { name: 'Call' } }],
    ['r1', none],
  ],
  PROCESS_DEFINITION: [
    [
      'p1',
      'Visits',
      { row: { name: 'Visits', companyId: 'c1', processInstanceId: 'i1' }, link: '#/company/c1/process/i1' },
    ],
  ],
  FORM_TEMPLATE: [
    [{ _id: 'f1', name: 'Risks' }, 'Risks', { row: { _id: 'x', name: 'Mine' }, link: '#/form/f1/x' }],
    [{ _id: 'f1' }, none, { row: { _id: 'x', name: 'Mine' } }],
  ],
  FILLED_FORM: [
    ['x', 'Mine', { row: { _id: 'x', name: 'Mine', templateRef: { _id: 'f1' } }, link: '#/form/f1/x' }],
    ['x', none, { row: { _id: 'x' } }],
  ],
}

/**
 * Each case becomes a test of its own, so a failure names its kind and value. It stays whole
 * inside an object, because `it.each` would spread a bare array over the arguments and `$one.0` in
 * the title could not be read.
 */
const all = Object.entries(kinds).flatMap(([kind, cases]) => cases.map((one) => ({ kind, one })))

it.each(all)('$kind of $one.0 is $one.1', ({ kind, one }) => checkCell(kind as KindName, one))

const entry = (kind: string, more: object) => ({ row: { _class: `com.halvestor.tulan.${kind}`, ...more } })

// A row gives the end of the class name, the fields of the entry and the three texts expected for
// it. Keys such as 'FORMS.DATE' are translated, whether they come as `changedProperty`,
// `messageId` or `activityDescription`. A missing side is left empty, except for a zone, where the
// former one reads 'Not specified'. The last entry has no values at all and names its related
// record instead; the space before 'a.xls' belongs to the text.
it.each<[string, object, what: string, from: string, to: string]>([
  ['StateHistory', { fromValue: 'OPEN', toValue: 'COMPLETED' }, 'State changed', 'Open', 'Completed'],
  ['StateHistory', { changedProperty: 'FORMS.DATE' }, 'Date', '', ''],
  [
    'ApprovalCommandOnEntityHistory',
    { messageId: 'FORMS.DATE', toValue: 'APPROVED' },
    'Date',
    '',
    'Approved',
  ],
  ['ValueChangeHistory', { fromValue: 5, toValue: reference }, '', '5', 'Deniz'],
  [
    'RiskValueChangeHistory',
    { fromValue: { riskScore: 4 }, toValue: { riskScore: 12 } },
    'Risk score changed',
    '4',
    'High',
  ],
  ['ZoneChangeHistory', { toValue: reference }, 'Zone', none, 'Deniz'],
  [
    'EmployeeOccupationCodeChangeHistory',
    { fromValue: { _id: '7212', name: 'Welder' } },
    'Occupation code',
    '7212 / Welder',
    '',
  ],
  [
    'RelatedRecordChangeHistory',
    {
      activityDescription: 'FORMS.DATE',
      relatedRecordRef: { type: '.BinaryResource', _id: 'r', name: 'a.xls' },
    },
    'Date',
    '',
    ' a.xls',
  ],
])('a history tells of a %s with %j', (kind, values, what, from, to) => {
  const { row } = entry(kind, values)
  // The value 'id' appears in none of the expected texts: what these kinds show comes from the
  // row.
  const shown = (name: KindName) =>
    textOf(rendererService.Renderer(name, { stateLabels: 'contractState' })('id', 'display', row))
  // Compared together, so that a failure shows all three columns of the entry at once.
  expect([shown('ENTITY_HISTORY_CHANGE'), shown('ENTITY_HISTORY_FROM'), shown('ENTITY_HISTORY_TO')]).toEqual([
    what,
    from,
    to,
  ])
})

it('numbers the changes of a history from its end', () => {
  const entries = ['a', 'b', 'c'].map((_id) => ({ _id }))
  const render = rendererService.Renderer('ENTITY_HISTORY_INDEX', { list: () => entries })
  // Of three entries the first gets 3 and the last 1. The additional row has the id of the first
  // but is another object, and gets no number: an entry is found by identity, not by its id.
  expect([...entries, { _id: 'a' }].map((row) => render('', 'display', row))).toEqual([3, 2, 1, ''])
})
