import { lazyPart } from '@/core/lazyPart'

export { type AreaRecord, moveToCompany, shareWith } from './area/areaRecord'
export { type AuditReport, type AuditRisk, auditRiskOf } from './company/auditRisk'

/** The fields that say where something happened, for the `area` slot of record pages. */
export const EntityRelatedAreaSelect = lazyPart(() => import('./area/EntityRelatedAreaSelect.vue'))

/** Location and zones alone, for the short forms in which employees report something. */
export const PlaceInShort = lazyPart(() => import('./area/PlaceInShort.vue'))

/**
 * Sets up a company, given as it is before anything is entered. A state's `wizardExcludedSteps` leave out
 * "logo" and "limited-users".
 */
export const NewCompanyWizard = lazyPart(() => import('./setup/NewCompanyWizard.vue'))

/** The fields of a postal address, which must have its `contact` block. */
export const AddressInfo = lazyPart(() => import('./address/AddressInfo.vue'))

/** Name and contact of the person whom an account is for. */
export const AccountFields = lazyPart(() => import('./limitedUser/AccountFields.vue'))

export { currentLogo } from './company/header/companyLogo'

/** Uploads, removes and chooses the logos of a company or a tenant. */
export const LogoGallery = lazyPart(() => import('./company/header/LogoGallery.vue'))

/**
 * The assignees of one job of a company, for pages that let the user choose the job.
 *
 * @public
 */
export const CompanyJobList = lazyPart(() => import('./job/CompanyJobList.vue'))
