import type { EntityReference } from '@/core/records/types'
import { registerFieldKind } from '@/framework/fields/fieldKinds'
import type { Entry } from '@/framework/fields/picker/entries'
import { registerRecordDialog } from '@/framework/fields/picker/recordForms'
import { defineFeature } from '@/framework/modules/feature'
import { rendererService } from '@/framework/renderers/rendererService'
import type { GroupSettings } from './group/useGroupSelect'
import type { PersonSettings } from './person/personSettings'
import { newPersonForm } from './person/personTypes'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /** Names a person, or several. */
    personRelatedSelect: FieldType<Entry | Entry[], PersonSettings>
    /** Employee groups; `customEmployeeGroupSelectAndCreate` also makes new ones. */
    customEmployeeGroupSelect: FieldType<EntityReference[], GroupSettings>
  }
}

const linkTo = rendererService.Renderer('ENTITY_RELATION')
const show = (references: unknown) => linkTo(references, 'display')

registerFieldKind('personRelatedSelect', { input: () => import('./person/PersonSelect.vue'), show })
registerRecordDialog(newPersonForm, async (defaults) =>
  (await import('./person/newPerson')).openNewPerson(defaults),
)

const groupSelect = { input: () => import('./group/GroupSelect.vue'), show }
registerFieldKind('customEmployeeGroupSelect', groupSelect)
registerFieldKind('customEmployeeGroupSelectAndCreate', {
  ...groupSelect,
  props: (settings) => ({ ...settings, withNew: true }),
})

export default defineFeature({
  labels: {
    employeeRegistrationType: { prefix: 'IMPORT.EMPLOYEE_REGISTRATIONTYPE.NAME' },
  },
})
