import type { EntityReference, TulanRecord } from '@/core/records/types'
import { defineModule } from '@/framework/declaration/defineModule'
import type { Entry } from '@/framework/fields/picker/entries'
import { showReferences } from '@/framework/fields/showReferences'
import type { GroupSettings } from './useGroupSelect'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /** Employee groups; `customEmployeeGroupSelectAndCreate` also makes new ones. */
    customEmployeeGroupSelect: FieldType<EntityReference[], GroupSettings>
    customEmployeeGroupSelectAndCreate: FieldType<
      Entry[],
      { entity?: object; companies?: readonly TulanRecord[] }
    >
  }
}

const groupSelect = { input: () => import('./GroupSelect.vue'), show: showReferences }

export default defineModule({
  fieldKinds: {
    customEmployeeGroupSelect: groupSelect,
    customEmployeeGroupSelectAndCreate: {
      ...groupSelect,
      props: (settings) => ({ ...settings, withNew: true }),
    },
  },
})
