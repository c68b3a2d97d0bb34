/*
 * Declares the drill module: its menus, list settings, pages, renderers, labels and a field kind
 * for durations. The two `declare module` blocks extend the framework's interfaces for type
 * checking only; the behaviour behind those names is given in the `defineModule` call, under
 * `renderers` and `fieldKinds`.
 */
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { labelService } from '@/framework/modules/labels'
import { emptyCell } from '@/framework/renderers/markup'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { RendererKind } from '@/framework/renderers/rendererKind'
import { t } from '@/ui/translate'
import { showDuration } from './duration'

declare module '@/framework/fields/fieldKinds' {
  // Merged into the framework's own interface, so the name has to match the key under `fieldKinds`
  // below.
  interface FieldKinds {
    /** Seconds, written as "12:30"; '' for none. */
    minutesAndSeconds: FieldType<number>
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    DRILL: true
    DRILLTYPE: true
  }
}

const types: RendererKind<string | string[] | null | undefined> = (value, type) => {
  // One code, a list or nothing all become a list: "FIRE" gives one entry, while null and an empty
  // string give none.
  const codes = [value || []].flat()
  if (!codes.length) return emptyCell(type)
  // A single empty code among others makes the whole cell read as undefined, instead of a list
  // with a gap.
  return codes.every(Boolean)
    ? codes.map((code) => labelService.label('drillType', code)).join(', ')
    : t('UNDEFINED')
}

export default defineModule({
  definition: {
    moduleName: 'drill',
    primaryEntity: { class: 'com.halvestor.tulan.model.drill.Drill' },
    ui: {
      icon: 'fa-bullhorn',
      translationBaseKey: 'DRILL',
      translations: { new: 'DRILL.ACTIONS.NEW' },
      overrides: { isMultipleCompanyRelated: true },
      typeInfo: { href: 'drill', clazz: 'text-danger', name: 'DRILL.NAME' },
      list: {
        dateIntervalEnabled: true,
        dateFilterLabelKey: 'DRILL.FORMS.DATE',
        hideReport: false,
        userQueryField: 'createdByActorIds',
      },
      menu: {
        list: {
          id: 'drill-multiple_name',
          index: 0,
          label: 'DRILL.MULTIPLE_NAME',
          parent: 'emergency_plan-emergency_management',
        },
        companyList: {
          id: 'drill-company',
          label: 'DRILL.COMPANY',
          parent: 'export-company-name/menu-safety-safety',
          after: 'emergency_plan-company',
        },
        shouldAddNewAsHiddenMenu: true,
        customItems: [
          {
            id: 'drill-multiple_name-safety',
            label: 'DRILL.MULTIPLE_NAME',
            sref: 'drills',
            // Without a company the parameter is undefined, and the menu item still has its
            // target.
            params: ({ company }) => ({ companyId: company?._id }),
            testId: 'menu-item-drills({companyId:export.company._id})',
            class: 'title',
            parent: 'menu-safety-safety',
            after: 'emergency_plan-multiple_name',
          },
        ],
      },
    },
  },
  pages: {
    // The pages are imported inside functions, so their code is loaded only when one is asked for.
    list: () => import('./DrillList.vue'),
    record: () => import('./DrillPage.vue'),
    newRecord: lazy(() => import('./newDrill'), 'newDrill'),
  },
  renderers: { DRILL: recordLink({ maxLength: 500 }), DRILLTYPE: types },
  labels: { drillType: { prefix: 'DRILL.FORMS.TYPES' } },
  fieldKinds: {
    minutesAndSeconds: {
      input: () => import('./DurationInput.vue'),
      show: showDuration,
      // Zero seconds count as empty, in line with `showDuration`, which shows nothing for them.
      isEmpty: (seconds) => !seconds,
      width: 3,
    },
  },
})
