import type { ReferenceItem } from '@/core/records/types'
import { nameIn } from '@/framework/renderers/lookups'
import { examinationPackage, type HealthRecord } from '../healthRecord/healthRecord'

export const testItemClass = `${examinationPackage}.ExaminationTestItem` as const

/** A test by its LOINC code. */
export interface TestCode extends ReferenceItem {
  _class?: string
  /** What people call it. */
  aliasName?: string
}

export const testName = (code: Partial<TestCode> | null | undefined): string =>
  nameIn('examinationTests', code && { ...code, name: code.aliasName || code.name }) ?? ''

/** A test of an employee: asked for, and once it is completed, its result. */
export interface ExaminationTestItem extends HealthRecord {
  testCode?: TestCode | null
  /** When it was asked for. */
  dueDate?: number
  completed?: boolean
  completionDate?: number | null
  value?: string
  unit?: string
  minValue?: string
  maxValue?: string
  /** The value is out of range. */
  anomalyFound?: boolean | null
  description?: string
}
