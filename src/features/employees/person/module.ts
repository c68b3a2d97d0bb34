/*
 * Declares the person field to the form framework, with its input and the dialog for a new person
 * behind import functions. The interface merged into `FieldKinds` gives the field its value and
 * settings types.
 */
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import type { Entry } from '@/framework/fields/picker/entries'
import { showReferences } from '@/framework/fields/showReferences'
import type { PersonSettings } from './personSettings'
import { newPersonForm } from './personTypes'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /** Names a person, or several. */
    personRelatedSelect: FieldType<Entry | Entry[], PersonSettings>
  }
}

/**
 * `newPersonForm` is the key under which the picker finds the dialog.
 */
export default defineModule({
  fieldKinds: { personRelatedSelect: { input: () => import('./PersonSelect.vue'), show: showReferences } },
  dialogs: { [newPersonForm]: { open: lazy(() => import('./newPerson'), 'openNewPerson') } },
  labels: { employeeRegistrationType: { prefix: 'IMPORT.EMPLOYEE_REGISTRATIONTYPE.NAME' } },
})
