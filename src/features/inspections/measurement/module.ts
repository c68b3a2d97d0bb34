/*
 * Declares the measurement module: its menu entries, lazily loaded pages, renderers, label sets
 * and one field kind, all handed to `defineModule` in a single object. The `declare module` blocks
 * merge the module's own names into the framework's interfaces, so that the renderer, field and
 * section names are typed wherever they are used. The `MEASUREMENT` renderer passes through
 * `numberLink`, which decides between plain text and the link made by `link`.
 */
import type { EntityReference } from '@/core/records/types'
import { defineModule } from '@/framework/declaration/defineModule'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { RendererKind } from '@/framework/renderers/rendererKind'
import { type Measurement, measurementClass, type MeasurementParameter } from './measurement'
import type { PlanEntry } from './measurementRules'

/**
 * Declaration merging adds the kind to the framework's own interface. It exists only for the type
 * checker, while the `fieldKinds` entry below supplies the input and the text at run time, so the
 * two have to keep the same key.
 */
declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /**
     * The value is a single named entry. `onChosen` is optional and gets the new parameter first
     * and the previous one second; the latter may be missing.
     */
    qualitativeSubject: FieldType<
      NamedEntry,
      { onChosen?: (parameter: MeasurementParameter, previous?: MeasurementParameter) => void }
    >
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    MEASUREMENT: true
    MEASUREMENT_SCOPE: true
  }
}

declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** For the form of a new monitoring plan entry, with its own buttons. Without one, nothing is offered. */
    'measurement.planEntry': {
      /**
       * The place hands over the plan entry along with two callbacks, as the form there brings its
       * own buttons and has to tell its surroundings when it has saved or was cancelled.
       */
      monitorable: PlanEntry
      name: string
      jobAssignedUsers: EntityReference[]
      postSaveMethod(): void
      cancelMethod(): void
    }
  }
}

/**
 * Takes `uniqueName` as the text of the link, in place of the record's name.
 */
const link = recordLink<Measurement>({ name: ({ uniqueName }) => uniqueName, onlyNamed: true })

/** Measurements go by their reference numbers, even where the server has a name for them. */
const numberLink: RendererKind<string | Measurement | undefined, Measurement> = (value, type, row, binding) =>
  value && type !== 'display'
    ? (row.uniqueName ?? '')
    : link(typeof value === 'object' ? value?._id : value, type, row, binding)

export default defineModule({
  definition: {
    moduleName: 'measurement',
    primaryEntity: { class: measurementClass, entityPath: 'measurement', stateParent: 'company' },
    ui: {
      icon: 'fa-weight',
      translations: { import: 'MEASUREMENT.TITLE_UPLOAD' },
      typeInfo: { clazz: 'text-primary', name: 'MEASUREMENT.MULTIPLE_NAME' },
      list: { dateIntervalEnabled: true, hideReport: true, userQueryField: 'createdByActorIds' },
      menu: {
        list: {
          id: 'measurement-multiple_name',
          parent: 'menu-safety-safety',
          after: 'root_cause-name-safety',
        },
        companyList: {
          label: 'MEASUREMENT.COMPANY',
          parent: 'export.company.name/MENU.SAFETY.SAFETY',
          after: 'MEETING.COMPANY',
        },
        import: {
          id: 'measurement-import',
          label: 'MEASUREMENT.IMPORT',
          parent: 'MENU.IMPORT.IMPORT/MENU.SAFETY.SAFETY',
          after: 'PPE_ITEM.IMPORT',
        },
      },
    },
  },
  pages: {
    list: () => import('./MeasurementList.vue'),
    record: () => import('./MeasurementPage.vue'),
    import: () => import('./MeasurementImport.vue'),
    // A new measurement starts with `risky` as an explicit false instead of leaving it undefined.
    newRecord: () => ({ risky: false }),
  },
  renderers: { MEASUREMENT: numberLink, MEASUREMENT_SCOPE: label('MEASUREMENT.SCOPE') },
  labels: {
    qualitativeSubjectType: {
      prefix: 'MEASUREMENT.QUALITATIVE_SUBJECT_TYPES',
      empty: 'MEASUREMENT.QUALITATIVE_SUBJECT_TYPES.UNDEFINED',
    },
    measurementScope: { prefix: 'MEASUREMENT.SCOPE', empty: 'FORMS.UNKNOWN' },
  },
  fieldKinds: {
    qualitativeSubject: { input: () => import('./QualitativeSubjectSelect.vue'), show: ({ name }) => name },
  },
})
