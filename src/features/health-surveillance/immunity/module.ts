/*
 * Declares the list of immunities, with its entity, its menu entry after the vaccinations and a
 * page that is loaded on demand. The company list, edit and new states are switched off, so no
 * record is opened or made from here. The date filter works on the day of acquisition, not on the
 * due date that isValid compares.
 */
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  definition: {
    moduleName: 'immunity',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.health.vaccination.Immunity',
      sref: 'immunities',
      listState: 'immunities',
    },
    ui: {
      icon: 'fa-syringe',
      translations: { description: 'IMMUNITY.DETAILED_INFO' },
      typeInfo: { href: '#', clazz: 'text-success' },
      // The server makes them from vaccinations, and they are imported.
      states: { companyList: false, edit: false, new: false },
      list: { dateIntervalEnabled: true, dateQueryField: 'actualVaccinationDate' },
      menu: {
        customItems: [
          {
            label: 'IMMUNITY.MULTIPLE_NAME',
            id: 'immunity-multiple_name',
            sref: 'immunities',
            class: 'title',
            parent: 'menu-healthcare-healthcare',
            after: 'menu-healthcare-vaccination',
          },
        ],
      },
    },
  },
  pages: { list: () => import('./ImmunityList.vue') },
})
