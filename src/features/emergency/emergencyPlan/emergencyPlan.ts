import type { EntityReference, TulanRecord } from '@/core/records/types'
import { reportAddress } from '@/framework/documents/print/reportFile'
import { t } from '@/ui/translate'

/** Somebody of the company who is called in an emergency. */
export interface PhoneBookRow {
  /** Empty in a new row; null once the user has taken the person away. */
  employee?: Partial<EntityReference> | null
  /** The stored text of one of `teamRoles`. */
  responsible?: string
  cellPhone?: string
}

/** Somebody outside, such as the fire brigade. */
export interface OutsideUnit {
  name?: string
  telefon?: string
}

export interface EmergencyPlan extends TulanRecord {
  /** When it was prepared. */
  dueDate?: number
  /** When it has to be renewed at the latest. */
  nextMandatoryDate?: number
  meetingPoint?: string
  emergencyPhoneBooks?: PhoneBookRow[]
  emergencyUnits?: OutsideUnit[]
}

export const mostPhoneBookRows = 20
export const mostUnits = 34

/** Records keep the Turkish words; the keys are those of their texts. */
export const teamRoles = {
  'Ekip Lideri': 'DIRECTIVE.EMPLOYEE.TEAM_LEADER',
  'Ekip Üyesi': 'DIRECTIVE.EMPLOYEE.TEAM_MEMBER',
} as const

/** The lists of teams have fixed titles, which the server prints. */
const teamLists: [group: string, title: string][] = [
  ['ADK', 'EK-1 ACİL DURUM KOORDİNATÖRÜ'],
  ['ADTE', 'EK-2 ACİL DURUM TAHLİYE EKİBi'],
  ['YS', 'EK-3 YANGIN SÖNDÜRME EKİP LİSTESİ'],
  ['ARKUR', 'EK-4 KURTARMA EKİP LİSTESİ'],
  ['ADKE', 'EK-5 KORUMA EKİP LİSTESİ'],
  ['IY', 'EK-6 İLKYARDIM EKİP LİSTESİ'],
  ['ADHE', 'EK-7 HABERLEŞME EKİBİ'],
  ['ADEKE', 'EK-8 ENERJİ KESME EKİBİ'],
]
const otherLists = [
  ['ASSEMBLY_POINT', 'meetingPoint'],
  ['COMPANY_CONTACT', 'emergencyPhoneBook'],
  ['EMERGENCY_CONTACT', 'emergencyUnit'],
] as const

export interface PlanDocument {
  name: string
  address: string
}

/** What the server prints of a stored plan beside the whole of it; the appendices come last. */
export function documentsOf(planId: string): PlanDocument[] {
  const print = (...segments: string[]) => reportAddress('emergencyPlan', ...segments)
  const appendices = [
    ...teamLists.map(([key, title]) => ({
      key,
      address: print('additional', planId, 'stdGroup', key, 'stdGroupName', title),
    })),
    ...otherLists.map(([key, path]) => ({ key, address: print(path, planId) })),
  ]
  return [
    { name: t('EMERGENCY_PLAN.DOCUMENT'), address: print('plan', planId) },
    { name: t('EMERGENCY_PLAN.ALL_TEAM'), address: print('planAssignments', planId) },
    ...appendices.map(({ key, address }, index) => ({
      name: `${t('EMERGENCY_PLAN.APPENDIX.APPENDIX')}${index + 1} ${t(`EMERGENCY_PLAN.APPENDIX.${key}`)}`,
      address,
    })),
  ]
}

/** Without the prefix, for which the plan has no room; nothing for a number from abroad. */
export function maskedPhone(phone = ''): string {
  const [, number = ''] = /^(?:\+?90|0)?(\d{10})$/.exec(phone.replace(/[\s()-]/g, '')) ?? []
  return number
}

/** Rows whose person was taken away are not kept. */
export const keptRows = (rows: readonly PhoneBookRow[] = []): PhoneBookRow[] =>
  rows.filter(({ employee }) => employee)
