import { entityService } from '@/core/records/entityService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import type { Guard } from '@/framework/router/guards'
import type { SettledValues, StateDef } from '@/framework/router/stateDef'
import {
  admittanceExaminationClass,
  adHocExaminationClass,
  kindOf,
  pages,
  periodicExaminationClass,
  titles,
} from './examination'
import type { HealthRecord } from '../healthRecord/healthRecord'

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** Of the examinations that the page is for. */
    examinationClass: string
  }
}

/** Leads on to the page of whatever kind the examination is. */
const proxy = 'examination-proxy-state'

const pageOf = (name: string, url: string, title: string, examinationClass: string): StateDef => ({
  name,
  url,
  component: () => import('./ExaminationPage.vue'),
  resolve: { examinationClass: () => examinationClass },
  data: { pageHeader: { title, isOnPage: true } },
  onEnter: () => void breadcrumbService.addCustomItem(title),
})

export const examinationStates: StateDef[] = [
  pageOf(pages.walkIn, '/policlinic', titles.walkIn, adHocExaminationClass),
  { name: 'employee.examination.mandatory', abstract: true },
  pageOf(pages.periodic, '/periodic', titles.periodic, periodicExaminationClass),
  pageOf(pages.admittance, '/admittance', titles.admittance, admittanceExaminationClass),
  {
    name: proxy,
    parent: 'root',
    url: '/examination-proxy-state/:examinationId?scrollToSendLog',
    resolve: {
      examination: ({ params }) => entityService.queryById('examination', params.examinationId),
    },
  },
]

/** Every address of an examination leads to the page of its kind. */
function toOwnPage({ examination, params }: SettledValues, { state }: { state: string }) {
  const kind = examination._id ? kindOf(examination) : undefined
  const employeeId = (examination as HealthRecord).employeeRef?._id
  // A kind that has no page here: the employee's own has all there is.
  if (!kind && state === proxy) return { state: 'employee.main', params: { employeeId } }
  if (!kind || pages[kind] === state) return undefined
  return { state: pages[kind], params: { ...params, employeeId } }
}

export const examinationGuards: Guard[] = [
  { entering: [...Object.values(pages), proxy], afterResolve: toOwnPage },
]
