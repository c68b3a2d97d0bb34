/*
 * Records which protective equipment was handed to whom, and prints sheets to sign. An issue in
 * `ppe-item` points to an employee and usually to a definition in `ppe-spec`; `completed` fills in
 * its name and company before it is saved through a route. The reports pick issues or employees
 * and hand their lines to `signatureSheet`. Issues entered together share one creation date, and
 * the report on the latest ones relies on that.
 */
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { forbidden, Refusal } from '../../refusal.ts'
import { samplePdf } from '../../seed/drawings.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { requiredEmployees } from '../employees/employeeGroups.ts'
import { Fault } from '../general/imports.ts'
import { dangerTree, protectedParts } from '../equipment/references.ts'
import { printedDay } from '../documents/printedDay.ts'

interface Issue extends StoredRecord {
  employeeRef?: Reference
  personalProtectiveEquipmentSpecRef?: Reference
  givenAt?: number
  createdByRef?: Reference
}

const itemClass = '.PersonalProtectiveEquipmentItem'
const specClass = '.PersonalProtectiveEquipmentSpec'

/** An issue is called after its definition, and belongs to its employee's company. */
function completed(records: Records, issue: Issue): Issue {
  // The definition's name goes before the one sent. The sent name is used when there is no
  // definition, or when none is found under the id; without either name, or without an employee,
  // the issue is refused.
  const specId = issue.personalProtectiveEquipmentSpecRef?._id
  const name = (specId && records.find('ppe-spec', specId)?.name) || issue.name
  if (!issue.employeeRef || !name) throw new Refusal(400, 'MALFORMED_REQUEST')
  // Takes the list of chosen definitions out, so that it is not stored; an issue refers to a
  // single one.
  const { personalProtectiveEquipmentSpecs: _chosen, ...fields } = issue
  const { companyRef } = records.get('employee', issue.employeeRef._id)
  // A company that was sent is kept, and the employee's is used only in its absence.
  return { ...fields, name, companyRef: issue.companyRef ?? companyRef }
}

function signatureSheet(c: Context<Env>, title: string, lines: string[]): Response {
  const pdf = samplePdf(
    title,
    lines.map((line) => `${line}  ______________________`),
  )
  return c.body(new Uint8Array(pdf), 200, { 'Content-Type': 'application/pdf' })
}

/**
 * Parts that are missing vanish together with their comma, so an issue without a date reads as
 * employee and name only.
 */
const lineOf = ({ employeeRef, name, givenAt }: Issue) =>
  [employeeRef?.name, name, givenAt && printedDay(givenAt)].filter(Boolean).join(', ')

export default defineArea({
  filters: {
    'ppe-item': {
      specIds: (ids, issue) =>
        (ids as unknown[]).includes((issue as Issue).personalProtectiveEquipmentSpecRef?._id),
      createdByRef: (ids, issue) => [ids].flat().includes((issue as Issue).createdByRef?._id),
    },
  },
  imports: {
    'ppe-item': {
      readers: (records) => ({
        specId(text) {
          // The number in the cell may be the id or the code of a definition, and has to match
          // exactly.
          const spec = records
            .query('ppe-spec')
            .find(({ _id, uniqueName }) => [_id, uniqueName].includes(text))
          if (spec) return { type: specClass, _id: spec._id, name: spec.name }
          throw new Fault([
            `“${text}” numaralı bir KKD tanımı yok.`,
            `No PPE definition has the number “${text}”.`,
          ])
        },
      }),
      // Replaces the `specId` of the row by the reference that the reader made of it. The name is
      // copied from there too, as these rows do not pass through `completed` here.
      finish: ({ specId: specRef, ...row }) => ({
        ...row,
        name: (specRef as Reference).name,
        personalProtectiveEquipmentSpecRef: specRef,
      }),
    },
  },
  routes(app) {
    app.post('/tulan/ppe-item', async (c) =>
      c.json(c.var.records.create('ppe-item', completed(c.var.records, await c.req.json<Issue>()))),
    )
    app.put('/tulan/ppe-item', async (c) =>
      c.json(c.var.records.update('ppe-item', completed(c.var.records, await c.req.json<Issue>()))),
    )
    app.post('/tulan/ppe-item/ppe-item/bulk-insert', async (c) => {
      const { records } = c.var
      const issues = await c.req.json<Issue[]>()
      if (!Array.isArray(issues)) throw new Refusal(400, 'MALFORMED_REQUEST')
      // Taken once for the whole list. If each issue took its own time, they could differ by
      // milliseconds and the report on the latest issues would show only some of them.
      const creationDate = Date.now()
      const create = (issue: Issue) =>
        records.create('ppe-item', { ...completed(records, issue), creationDate })
      return c.json(records.together(() => issues.map(create)))
    })

    app.get('/tulan/ppe-item/ppe-item/:id/ppe-report/pdf', (c) => {
      const { records } = c.var
      records.demand(typeOf('ppe-item').rights.read)
      return signatureSheet(c, 'KKD teslim tutanağı', [lineOf(records.get('ppe-item', c.req.param('id')))])
    })
    // What the user has issued last, in one go.
    app.get('/tulan/ppe-item/ppe-item-issuing/:userId/ppe-report/pdf', (c) => {
      const { records } = c.var
      records.demand(typeOf('ppe-item').rights.read)
      // The id in the path must be the user's own; the right to read issues is not enough to print
      // what somebody else has issued.
      if (c.req.param('userId') !== records.user._id) throw forbidden()
      const sort = { field: 'creationDate', inverse: true }
      const own = records.query<Issue>('ppe-item', { createdByActorIds: [records.user._id], sort })
      // The list starts with the newest, so its first date marks the last batch: creation dates of
      // 500, 500 and 300 leave the first two. A user who has issued nothing gets a sheet without
      // lines.
      const latest = own.filter(({ creationDate }) => creationDate === own[0]?.creationDate)
      return signatureSheet(c, 'KKD teslim tutanağı', latest.map(lineOf))
    })
    app.get('/tulan/ppe-spec/:id/ppe-report/pdf', (c) => {
      const { records } = c.var
      records.demand(typeOf('ppe-spec').rights.read)
      const spec = records.get('ppe-spec', c.req.param('id'))
      // Only with `onlyNonIssued=true` are the existing issues looked up. Otherwise the list stays
      // empty, nobody counts as equipped, and the sheet names everyone covered.
      const issues =
        c.req.query('onlyNonIssued') === 'true'
          ? records.query<Issue>('ppe-item', { specIds: [spec._id] })
          : []
      const equipped = new Set(issues.map(({ employeeRef }) => employeeRef?._id))
      // A definition without a strategy covers all employees that the query returns for this user.
      const covered = spec.requirementStrategy
        ? requiredEmployees(records, spec.requirementStrategy)
        : records.query('employee')
      // One issue of this definition is enough to be left out, however long ago it was made.
      const names = covered.filter(({ _id }) => !equipped.has(_id)).map(({ name }) => String(name))
      return signatureSheet(c, String(spec.name), names)
    })
  },
  seeds: {
    scopedProtection: {
      after: ['equipment', 'cooperation', 'incidents'],
      fill({ samples, sites, store }) {
        const [site] = sites
        // The dangers themselves sit on the third level of the tree, below the groups; the two
        // upper levels are dropped.
        const dangers = dangerTree().flatMap(({ children }) => children.flatMap((group) => group.children))
        // Parts and dangers are given by name and looked up in the shared lists. A name that is
        // not found there is left out silently, so the spelling has to agree with those lists.
        const define = (
          name: string,
          standard: string,
          parts: string[],
          against: string[],
          strategy: object,
        ) =>
          samples.add('ppe-spec', site, {
            _class: specClass,
            name,
            standard,
            relatedParts: protectedParts.filter((part) => parts.includes(part.name)),
            relatedDangers: dangers.filter((danger) => against.includes(danger.name)),
            required: true,
            requirementStrategy: strategy,
            creationDate: at(300),
          })

        // Must find the sample group of this name, as the strategy of the lanyard refers to it.
        const group = samples.all('custom-employee-group').find(({ name }) => name === 'Yüksekte çalışanlar')!
        const lanyard = define('Şok emicili lanyard', 'EN 355', ['WHOLE'], ['Yüksekten düşme'], {
          _class: '.CustomEmployeeGroupBasedRequirementStrategy',
          dynamicGroupRefs: [refTo('custom-employee-group', group)],
        })
        for (const risk of store.all('risk'))
          if (risk.ownerId === site.ownerId && risk.name === 'İskeleden düşme')
            store.put('risk', { ...risk, currentControlMeasureRefs: [refTo('ppe-spec', lanyard)] })
        // Any employee of the welding department will do; only the id of the department is needed,
        // for the strategy of the mask.
        const welder = sites
          .flatMap(({ employees }) => employees)
          .find(({ departmentRef }) => departmentRef.name === 'Kaynak')!
        define('Kaynak maskesi', 'EN 175', ['EYE', 'FACE'], ['Sıcak ve alev', 'Sıçrama'], {
          _class: '.EmployeeDepartmentBasedRequirementStrategy',
          departmentIds: [welder.departmentRef._id],
        })
        define('Alev almaz tulum', 'EN ISO 11612', ['TORSO', 'ARM_PARTS', 'LEG_PARTS'], ['Sıcak ve alev'], {
          _class: '.EmployeeCompaniesBasedRequirementStrategy',
          companyIds: [site.companyRef._id],
        })

        // The date of issue and the creation date are the same unless `fields`, which is spread
        // last, says otherwise.
        const issue = (employee: StoredRecord, daysAgo: number, fields: object) =>
          samples.of('ppe-item', site, {
            _class: itemClass,
            employeeRef: refTo('employee', employee),
            companyRef: employee.companyRef,
            givenAt: at(daysAgo),
            creationDate: at(daysAgo),
            ...fields,
          })
        // Employees of all sites with the same owner are taken, not just those of the first.
        // `skills` may be a single value or a list.
        const climbers = sites
          .filter(({ ownerId }) => ownerId === site.ownerId)
          .flatMap(({ employees }) => employees)
          .filter(({ skills }) => [skills].flat().includes('Yüksekte çalışma'))
        const ofLanyard = {
          name: lanyard.name,
          personalProtectiveEquipmentSpecRef: refTo('ppe-spec', lanyard),
        }
        for (const [index, employee] of climbers.entries()) {
          // Of every four climbers the fourth gets no lanyard: indexes 3, 7 and so on are left for
          // the list of those not yet equipped. Indexes 0, 5 and 10 fall on `index % 5 === 0` and
          // have an unsigned document.
          if (index % 4 < 3) issue(employee, 120, { ...ofLanyard, documentSigned: index % 5 > 0 })
          // This employee also got a lanyard 120 days ago, so the sample has one person with two
          // issues of the same definition.
          if (index === 1)
            issue(employee, 12, { ...ofLanyard, notes: 'Eskisi düşme sonrası hurdaya ayrıldı.' })
        }
        // An issue without a definition, known only by its own name; reports by definition do not
        // find it.
        issue(site.employees[0]!, 20, { name: 'Dizlik' })
      },
    },
  },
})
