import type { TypeInfoTable } from '../typeInfoEntry'

export const organisation: TypeInfoTable = {
  valueMap: {
    'com.halvestor.tulan.model.job.Job': {
      href: 'company',
      icon: 'fa-briefcase',
      clazz: 'text-primary',
      name: 'JOBS',
    },
    'com.halvestor.tulan.model.managingentity.OrganizationalUnitWithCompanyIdsCompanyBucket': {
      href: 'unit-home?regionCode=${id}&regionName=${name}&retrieveCompanyQuery=true&durationScope=${durationScope}',
      icon: 'fa-building',
      clazz: 'text-primary',
    },
    VISIT: { icon: 'fa-calendar', clazz: 'text-success', name: 'company-appointment.VISIT' },
  },
  keyMap: {
    'com.halvestor.tulan.model.visit.Visit': 'VISIT',
  },
}
