import { labelService } from '@/framework/modules/labels'
import { appointmentClass, type Schedulable } from './schedule'

/** What a visit or an appointment is called where there is little room. */
export function describe(item: Schedulable): { title: string; detail: string } {
  const { _class, name, companyRef, employeeRef, appointmentType, assigneeRefs = [] } = item
  if (_class === appointmentClass)
    return {
      title: employeeRef?.name ?? name ?? '',
      detail: appointmentType ? labelService.label('appointmentType', appointmentType) : '',
    }
  return {
    title: companyRef?.name ?? name ?? '',
    detail: assigneeRefs.map((user) => user.name).join(', '),
  }
}

/** The same in one line. */
export function titleOf(item: Schedulable): string {
  const { title, detail } = describe(item)
  return [title, detail].filter(Boolean).join(' · ')
}
