/*
 * Declares the list, the page and the new-record state of interventions, and renders two kinds of
 * cells. One renderer turns a list of procedures into text; the other links an intervention by the
 * best label that its row offers. Both take procedure names from procedureName, so a procedure
 * reads the same in either cell.
 */
import type { ReferenceItem } from '@/core/records/types'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { createLink, emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { html } from '@/ui/html'
import { t } from '@/ui/translate'
import type { Intervention } from './intervention'
import { procedureName } from './procedureName'

/**
 * Adds the two kinds to the renderer service's interface by declaration merging; they match the
 * keys under renderers at the end.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    INTERVENTION: true
    INTERVENTION_PROCEDURE_TYPE: true
  }
}

/**
 * A missing or empty list gives the empty cell for the requested type. Otherwise the names are
 * joined with commas, in stored order.
 */
const procedures: RendererKind<ReferenceItem[] | undefined> = (value, type) =>
  value?.[0] ? value.map(procedureName).join(', ') : emptyCell(type)

/**
 * Markup is made for the display type alone; other types get the bare label, so no tags end up in
 * their text.
 */
const intervention: RendererKind<string | undefined, Intervention> = (id, type, row) => {
  const unnamed = `${t('INTERVENTION.PROCEDURE')}-${t('UNDEFINED')}`
  // Without an id there is nothing to link to, so even the display shows plain text.
  if (!id) return type === 'display' ? html`<span>${unnamed}</span>` : unnamed
  const { name, procedure, description } = row
  // With a procedure, the row's own name only decides whether the procedure's text is used.
  // Without one, the name comes first and then the description: an empty name and the description
  // Cut give Cut. Whatever ends up empty becomes the unnamed text.
  const label = (procedure ? name && procedureName(procedure) : name || description) || unnamed
  return type === 'display' ? createLink({ address: ['intervention', id], name: label }) : label
}

export default defineModule({
  definition: {
    moduleName: 'intervention',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.health.intervention.Intervention',
      entityPath: 'intervention',
    },
    ui: {
      icon: 'fa-hand-holding-medical',
      translations: { description: 'INTERVENTION.MULTIPLE_NAME' },
      typeInfo: { clazz: 'text-success', keys: ['medical_intervention'] },
      menu: {
        list: {
          id: 'intervention-multiple_name',
          label: 'INTERVENTION.MULTIPLE_NAME',
          parent: 'menu-healthcare-healthcare',
          after: 'menu-healthcare-examination-examination',
        },
        customItems: [
          {
            hiddenOnMenu: true,
            label: 'INTERVENTION.NEW',
            sref: 'employee.new-intervention',
            // The employee may be absent when the entry is evaluated; the id is then undefined
            // instead of an error.
            params: ({ employee }) => ({ employeeId: employee?._id }),
            permission: 'INTERVENTION_CREATE',
            class: 'title',
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./InterventionList.vue'),
    record: () => import('./InterventionPage.vue'),
    newRecord: lazy(() => import('./intervention'), 'newIntervention'),
    states: {
      new: {
        name: 'employee.new-intervention',
        url: '/intervention/new',
        // Reads the employee without a check, since this state lies below employee. The last item
        // repeats the id because its state needs it in the address.
        onEnter: ({ employee }) =>
          void breadcrumbService
            .addEmployee(employee)
            .addCustomItem('INTERVENTION.NEW', 'employee.new-intervention', { employeeId: employee._id }),
      },
    },
  },
  renderers: { INTERVENTION: intervention, INTERVENTION_PROCEDURE_TYPE: procedures },
})
