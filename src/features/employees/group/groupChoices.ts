import type { EmployeeQuery } from '@/core/employees/employeeQuery'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { referenceService } from '@/core/records/referenceService'
import { ifRefused } from '@/core/records/requests'
import type { EntityQuery, ReferenceItem, TulanRecord } from '@/core/records/types'
import { byName } from '@/framework/lists/byName'
import { labelService } from '@/framework/modules/labels'
import { codeText, t } from '@/ui/translate'
import { type EmployeeGroup, employeeGroupClass } from './employeeGroup'

interface ChoiceKind {
  type: string
  /** Keys of texts. */
  heading: string
  prefix?: string
  letter: string
  tone: 'success' | 'info' | 'warning' | 'danger'
}

const templateClass = (kind: string) =>
  `com.halvestor.tulan.model.employee.group.template.Employee${kind}QueryBasedDynamicEmployeeGroupTemplate`

const textsOf = (name: string, letter = name) => ({
  heading: `FORMS.CUSTOM_EMPLOYEE_GROUP.CHOICE_GROUPS.${name}`,
  prefix: `FORMS.CUSTOM_EMPLOYEE_GROUP.CHOICE_LABELS.${name}`,
  letter: `FORMS.CUSTOM_EMPLOYEE_GROUP.CHOICE_LETTERS.${letter}`,
})

/** In the order in which they are listed: the tenant's own groups, then what can become one. */
const kinds = {
  group: { type: employeeGroupClass, ...textsOf('CUSTOM'), tone: 'success' },
  registrationType: {
    type: templateClass('RegistrationType'),
    ...textsOf('TEMPLATE_REGISTRATION_TYPE'),
    tone: 'warning',
  },
  occupation: {
    type: templateClass('Occupation'),
    ...textsOf('TEMPLATE_OCCUPATION', 'TEMPLATE'),
    tone: 'info',
  },
  predefined: { type: templateClass(''), ...textsOf('TEMPLATE'), prefix: undefined, tone: 'info' },
  riskGroup: {
    type: templateClass('RiskGroup'),
    heading: 'RISK_GROUP.TEMPLATE',
    prefix: 'RISK_GROUP.NAME',
    letter: 'RISK_GROUP.CHOICE_LETTER',
    tone: 'danger',
  },
  team: { type: templateClass('StandardGroup'), ...textsOf('TEMPLATE_TEAM'), tone: 'warning' },
} satisfies Record<string, ChoiceKind>

const order = Object.values<ChoiceKind>(kinds)
const kindsByType = new Map(order.map((kind) => [kind.type, kind]))

/** What the picker offers: a group, or a template that becomes one when it is chosen. */
export interface GroupChoice extends EmployeeGroup {
  _id: string
  name: string
  type: string
  /** The heading that it stands under. */
  typeDesc: string
}

/** What the server makes a group of. */
export interface GroupTemplate extends GroupChoice {
  registrationType?: string
  occupation?: string
  riskGroupId?: string
  stdGroupId?: string
}

export const kindOf = ({ type }: GroupChoice): ChoiceKind => kindsByType.get(type) ?? kinds.group
export const isTemplate = (choice: GroupChoice): boolean => kindOf(choice) !== kinds.group

export const choiceOf = (group: EmployeeGroup): GroupChoice => ({
  ...group,
  _id: group._id!,
  name: group.name ?? '',
  type: group.type ?? employeeGroupClass,
  typeDesc: t(kinds.group.heading),
})

const templateOf = (
  { type, heading }: ChoiceKind,
  fields: Omit<GroupTemplate, 'type' | 'typeDesc'>,
): GroupTemplate => ({ ...fields, type, _class: type, typeDesc: t(heading) })

type QueryItem = ReferenceItem & { query: EmployeeQuery }

async function readTemplates(ownerId: string | undefined): Promise<GroupTemplate[]> {
  const [types, occupations, predefined, riskGroups, teams] = await Promise.all([
    referenceService.getEmployeeRegistrationTypes(),
    referenceService.getEmployeeOccupations(ownerId),
    referenceService.getEmployeeGroupTemplates<QueryItem[]>(),
    referenceService.getRiskGroups<QueryItem[]>(),
    referenceService.getEmployeeGroups<QueryItem[]>(),
  ])
  return [
    ...types.map((registrationType) => {
      const name = labelService.label('employeeRegistrationType', registrationType)
      const _id = `RTYPE_TMPL_${registrationType}`
      return templateOf(kinds.registrationType, { _id, name, registrationType })
    }),
    ...occupations.map((occupation) =>
      templateOf(kinds.occupation, { _id: `OCC_TMPL_${occupation}`, name: occupation, occupation }),
    ),
    ...predefined.map(({ _id, name, query }) => templateOf(kinds.predefined, { _id, name: t(name), query })),
    ...riskGroups.map(({ _id, query }) =>
      templateOf(kinds.riskGroup, { _id, name: codeText(`RISK_GROUP.LIST.${_id}`), query, riskGroupId: _id }),
    ),
    ...teams.map(({ _id, name, query }) => templateOf(kinds.team, { _id, name, query, stdGroupId: _id })),
  ]
}

/** Whoever may not see groups stays on the page. */
async function readGroups(query?: EntityQuery): Promise<GroupChoice[]> {
  const groups = await entityService
    .queryList<EmployeeGroup>('custom-employee-group', query, {
      showError: false,
    })
    .catch(ifRefused([]))
  return groups.map(choiceOf)
}

/** All groups that the user may see and, where the tenant has them, the templates; by name. */
export async function readChoices(ownerId: string | undefined): Promise<GroupChoice[]> {
  const user = await knownUser()
  const [groups, templates] = await Promise.all([
    readGroups(),
    user.isModuleEnabled('EMPLOYEE_SET_TEMPLATE') ? readTemplates(ownerId) : [],
  ])
  const names = new Map(groups.map(({ fromTemplateRef, name }) => [fromTemplateRef?._id, name]))
  // A group that was made of a template usually has its name, which then has to stand for one of them.
  return byName([...groups, ...templates.filter(({ _id, name }) => names.get(_id) !== name)])
}

/** The groups that concern some companies. */
export async function readChoicesOfCompanies(companies: readonly TulanRecord[]): Promise<GroupChoice[]> {
  const companyIds = entityService.createIdArrayFromEntityArray(companies)
  const query = companyIds.length ? { employeeQuery: { companyIds } } : {}
  return byName(await readGroups(query))
}

/** So many are listed at one time. */
const most = 500

/** What a search found, by name, as it is listed: one kind after the other. */
export const listed = (found: readonly GroupChoice[]): GroupChoice[] =>
  found.slice(0, most).toSorted((one, other) => order.indexOf(kindOf(one)) - order.indexOf(kindOf(other)))
