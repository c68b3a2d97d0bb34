import type { LazyComponent } from '@/framework/router/stateDef'
import type { HeaderButton } from '@/framework/table/headerButtons'

declare module '@/framework/sections/contributions' {
  interface Contributions {
    /** Further buttons above the admission register, such as that of the bulk report to the ministry. */
    admissionRegisterButtons: HeaderButton
    /** Lists of the records that are reported to the ministry, by `SubmissionContext`. */
    ministryLists: LazyComponent
  }
}
