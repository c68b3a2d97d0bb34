import { lazy } from '@/core/lazy'
import { lazyPart } from '@/core/lazyPart'

export { type Examination, kindOf, titles } from './examination/examination'
export const showExamination = lazy(() => import('./examination/showExamination'), 'showExamination')
export type { Health, HealthPlaceProps, SubRecord as HealthSubRecord, TestFlag } from './healthRecord/health'
export type { HealthDraft } from './healthRecord/healthDraft'
export {
  type Diagnosis,
  examinationPackage,
  type HealthRecord,
  withOrigin,
} from './healthRecord/healthRecord'
export { daysOf, type ExaminationReport, examinationReportClass } from './report/examinationReport'
export {
  assessmentResultTypes,
  isDischargeBeforeAdmission,
  moveAdmission,
  usualVisit,
} from './healthRecord/healthRules'
export { healthStateColumn } from './healthRecord/healthStateColumn'
export { useHealthRecord } from './healthRecord/useHealthRecord'
export { useLinkedRecords } from './healthRecord/useLinkedRecords'
export { useSubRecord } from './healthRecord/useSubRecord'

export { type ExaminationTestItem, type TestCode, testItemClass } from './testItem/testItem'
export { dropResult, sentTest } from './testItem/testItemRules'
export { testItemColumns } from './testItem/testItemColumns'
/** The fields of one test, for any form around them. */
export const TestItemFields = lazyPart(() => import('./testItem/TestItemFields.vue'))
/** The page of a health record, with the employee's health summary beside it. */
export const HealthRecordLayout = lazyPart(() => import('./examination/ExaminationLayout.vue'))

/** The frame of a record that belongs to a health record; see `useSubRecord`. */
export const SubRecord = lazyPart(() => import('./healthRecord/SubRecord.vue'))
/** Admission, discharge and physician of a health record. */
export const HealthTimes = lazyPart(() => import('./healthRecord/HealthTimes.vue'))
/** For the `notices` of a health record's page. */
export const HealthNotices = lazyPart(() => import('./healthRecord/HealthNotices.vue'))
/** The tests of a health record, with earlier ones that can be taken over. */
export const HealthTests = lazyPart(() => import('./healthTests/HealthTests.vue'))
