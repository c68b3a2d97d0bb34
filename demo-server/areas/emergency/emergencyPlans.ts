/*
 * Prints emergency plans as PDFs, in whole or in parts, and works out until when a new plan holds.
 * A print route reads the plan through `readPlan`, which checks the right, has its content put
 * together by small builders and hands the result to `print`. The same builders serve the whole
 * plan and the single appendices, so a change to one shows in both. Phone books and outside units
 * come from the plan itself, but teams are looked up among the current memberships of its
 * companies.
 */
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { notFound, Refusal } from '../../refusal.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { employeeGroups } from '../organisation/workLists.ts'
import { itemsOf } from '../../seed/table.ts'
import { nextMandatoryDate } from '../risk/filledForms.ts'
import {
  answerPdf,
  type Content,
  day,
  facts,
  heading,
  namesOf,
  printDocument,
  table,
  together,
} from './printing.ts'

interface Plan extends StoredRecord {
  companyRefs: Reference[]
  emergencyPhoneBooks?: { employee?: Reference; responsible?: string; cellPhone?: string }[]
  emergencyUnits?: { name?: string; telefon?: string }[]
}

/**
 * One person's place in a team: `groupableRef` points to the employee and `groupId` to the team.
 */
interface Seat extends StoredRecord {
  groupId: string
  groupableRef: Reference
  role?: string
}

/** The teams of an emergency plan, in the order of its appendices. */
const teamIds = ['ADK', 'ADTE', 'YS', 'ARKUR', 'ADKE', 'IY', 'ADHE', 'ADEKE']
/**
 * Built once when the module loads, with the Turkish names, as the printed documents are in
 * Turkish whatever the user's language.
 */
const teamNames = new Map(itemsOf(employeeGroups, 'tr').map(({ _id, name }) => [_id, name]))
const roleNames: Record<string, string> = { LEADER: 'Ekip lideri', MEMBER: 'Üye' }

/**
 * Gathers the members from all companies of the plan. `notPaged` asks for the full list, since a
 * printed team must not stop at the end of a page of results. A role without a translation is
 * printed as it is stored, the phone number comes from the employee's own record, and the last
 * column stays empty to be signed by hand.
 */
function team(records: Records, { companyRefs }: Plan, groupId: string): Content {
  const seats = records.query<Seat>('predefined-employee-group-membership', {
    companyIds: companyRefs.map(({ _id }) => _id),
    groupIds: [groupId],
    notPaged: true,
  })
  return table(
    ['Ad soyad', 'Görev', 'Telefon', 'İmza'],
    seats.map(({ groupableRef, role = '' }) => [
      groupableRef.name,
      roleNames[role] ?? role,
      records.find('employee', groupableRef._id)?.cellPhone,
      '',
    ]),
  )
}
const allTeams = (records: Records, plan: Plan): Content[] =>
  teamIds.map((id) => together(String(teamNames.get(id)), team(records, plan, id)))

const summary = (plan: Plan): Content[] => [
  facts({
    İşyerleri: namesOf(plan.companyRefs),
    'Hazırlama tarihi': day(plan.dueDate),
    'Geçerlilik tarihi': day(plan.nextMandatoryDate),
    'Toplanma yeri': plan.meetingPoint,
  }),
  heading('Acil durumda yapılacaklar'),
  {
    ol: [
      'Tehlikeyi gören kişi alarmı verir ve acil durum koordinatörünü arar.',
      'Koordinatör 112 ile gerekli dış birimleri arar.',
      'Ekipler görevlerine başlar; enerji kesme ekibi elektrik ve gazı kapatır.',
      'Herkes en yakın çıkıştan toplanma yerine gider. Asansör kullanılmaz.',
      'Tahliye ekibi toplanma yerinde sayım yapar ve eksikleri koordinatöre bildirir.',
    ],
  },
]
/**
 * The numbers are those written into the plan, so they may differ from the employee's record that
 * `team` reads. A plan without a phone book prints a table with a dash.
 */
const phoneBook = ({ emergencyPhoneBooks = [] }: Plan): Content =>
  table(
    ['Ad soyad', 'Görev', 'Telefon'],
    emergencyPhoneBooks.map(({ employee, responsible, cellPhone }) => [
      employee?.name,
      responsible,
      cellPhone,
    ]),
  )
const units = ({ emergencyUnits = [] }: Plan): Content =>
  table(
    ['Birim', 'Telefon'],
    emergencyUnits.map(({ name, telefon }) => [name, telefon]),
  )

/**
 * This order is the order of the printed pages. The teams and both lists are each kept together
 * with their heading, while the summary may flow over a page break.
 */
const wholePlan = (records: Records, plan: Plan): Content[] => [
  ...summary(plan),
  ...allTeams(records, plan),
  together('Aranacak kişiler', phoneBook(plan)),
  together('Aranacak dış birimler', units(plan)),
]

/** By the path before the plan's id. */
const documents: Record<string, { title: string; content(records: Records, plan: Plan): Content[] }> = {
  planAllInOne: { title: 'Acil durum planı', content: wholePlan },
  plan: { title: 'Acil durum planı', content: (_records, plan) => summary(plan) },
  planAssignments: { title: 'Acil durum ekipleri', content: allTeams },
  meetingPoint: {
    title: 'EK-9 TOPLANMA YERİ',
    // Large type on a page of its own; a plan without a meeting point prints a dash.
    content: (_records, { meetingPoint }) => [
      { text: String(meetingPoint ?? '-'), fontSize: 22, margin: [0, 40] },
    ],
  },
  emergencyPhoneBook: { title: 'EK-10 ARANACAK KİŞİLER', content: (_records, plan) => [phoneBook(plan)] },
  emergencyUnit: { title: 'EK-11 ARANACAK DIŞ BİRİMLER', content: (_records, plan) => [units(plan)] },
}

/**
 * Checks the right before the lookup. The id is asserted to be there, so a route that uses this
 * must have `:id` in its path.
 */
function readPlan(c: Context<Env>): Plan {
  const { records } = c.var
  records.demand('EMERGENCY_PLAN_READ')
  return records.get<Plan>('emergencyPlan', c.req.param('id')!)
}
/**
 * The plan's number and name are joined below the title, and whichever of the two is empty is left
 * out together with the dot.
 */
const print = (c: Context<Env>, title: string, plan: Plan, content: Content[]) =>
  answerPdf(c, printDocument(title, [plan.uniqueName, plan.name].filter(Boolean).join(' · '), content))

export default defineArea({
  routes(app) {
    app.post('/tulan/emergencyPlan/getNextEmergencyPlanDate', async (c) => {
      c.var.records.demand('EMERGENCY_PLAN_READ')
      const { companyIds = [], nextMandatoryDateBefore } = await c.req.json<{
        companyIds?: string[]
        nextMandatoryDateBefore: number
      }>()
      // A missing date becomes NaN and is refused here, before any company is looked up.
      const from = new Date(nextMandatoryDateBefore).getTime()
      if (Number.isNaN(from)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const companies = companyIds.map((id) => c.var.records.get('company', id))
      // The most hazardous workplace decides.
      const dates = (companies.length ? companies : [{ _id: '' }]).map((company) =>
        nextMandatoryDate(company, from),
      )
      // With dates in 2028 and 2030 the answer is 2028. The list holds one date even when no
      // company was given, because `Math.min` of nothing is Infinity, which JSON would write as
      // null.
      return c.json({ nextMandatoryDate: Math.min(...dates) })
    })

    // The pattern is built from the keys of `documents`, so the lookup below finds an entry for
    // every kind that gets through, and a new entry has its route without further work.
    const kinds = Object.keys(documents).join('|')
    app.get(`/tulan/emergencyPlan/:kind{${kinds}}/:id`, (c) => {
      const plan = readPlan(c)
      const { title, content } = documents[c.req.param('kind')]!
      return print(c, title, plan, content(c.var.records, plan))
    })
    // The template must be a PDF that the records give to this user. Its name becomes the title;
    // the content is that of the whole plan.
    app.get('/tulan/emergencyPlan/planAllInOne/:id/:templateId', (c) => {
      const plan = readPlan(c)
      const template = c.var.records.get('resource/managed-resource', c.req.param('templateId'))
      if (template.mimeType !== 'application/pdf') throw new Refusal(400, 'MALFORMED_REQUEST')
      return print(c, String(template.name), plan, wholePlan(c.var.records, plan))
    })
    // The title is taken from the path as the client sent it, while the team must be one of
    // `teamIds`. That check comes before the plan is read, so an unknown team gives 404 whatever
    // the user's rights.
    app.get('/tulan/emergencyPlan/additional/:id/stdGroup/:group/stdGroupName/:title', (c) => {
      const { group, title } = c.req.param()
      if (!teamIds.includes(group)) throw notFound()
      const plan = readPlan(c)
      return print(c, title, plan, [team(c.var.records, plan, group)])
    })
  },
})
