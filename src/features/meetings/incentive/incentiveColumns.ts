/*
 * Describes the columns for two kinds of lists from one definition, so that shared columns keep
 * the same order in both. The flag given at the call decides through `when` which of the special
 * columns appear. Each place on a card goes to one column per list: `start` is the firm for fines
 * and the type otherwise, and `text` is the value for fines and the employee otherwise.
 */
import { managingEntityTypeRelated } from '@/framework/formats'
import { namedLabel } from '@/framework/renderers/factories'
import { rendererService } from '@/framework/renderers/rendererService'
import { type Column, column } from '@/framework/table/columns'
import type { Incentive } from './incentive'

/** Of a list of fines, or of rewards and punishments. */
export function incentiveColumns(isOfFines: boolean): Column<Incentive>[] {
  const ofFines = { when: () => isOfFines }
  const ofEmployees = { when: () => !isOfFines }
  // Fetched by name because the employee column calls it itself, after checking that there is a
  // name to show.
  const link = rendererService.Renderer('ENTITY_RELATION')
  // An incentive without a type shows nothing here, and the column below passes an empty `kind`
  // with each value.
  const type = namedLabel('incentiveType', { empty: '' })
  return [
    column('drct_list_blueprint-list.REFERENCE', 'uniqueName', 'STRING'),
    column('FORMS.NAME', '_id', 'INCENTIVE', { card: 'title' }),
    column<Incentive, string>(
      'DRILL.FORMS.TYPE',
      'incentiveType',
      (value, as, row) => type(value, as, row, { kind: '' }),
      { ...ofEmployees, card: 'start' },
    ),
    column('drct_new-incentive.FINANCIAL_VALUE', 'result', 'STRING', {
      card: isOfFines ? 'text' : undefined,
    }),
    column('FORMS.DESCRIPTION', 'description', 'STRING'),
    column('SUBCONTRACTOR.RELATED_CONTRACTOR', 'subcontractorRef', 'ENTITY_RELATION', {
      ...ofFines,
      card: 'start',
    }),
    column('SUBCONTRACTOR.RELATED_JOB', 'subcontractorJobRef', 'ENTITY_RELATION', ofFines),
    column<Incentive, Incentive['employeeRef']>(
      'FORMS.EMPLOYEE',
      'employeeRef',
      // One without a name stands for nobody.
      (employee, as) => (employee?.name ? link(employee, as) : ''),
      { ...ofEmployees, card: 'text' },
    ),
    column('FORMS.RELATIONSHIP', 'stemmingEntityRefs', 'ENTITY_RELATION', ofEmployees),
    column(managingEntityTypeRelated('COMPANY'), 'companyRef', 'COMPANY', ofEmployees),
    column('FORMS.DATE_OF_ISSUE', 'occuranceDate', 'SORTDAY', { card: 'end' }),
    column('DEPARTMENT.NAME', 'departmentRef', 'ENTITY_RELATION'),
    column('CREATION_DATE', 'creationDate', 'SORTDATE'),
    column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
  ]
}
