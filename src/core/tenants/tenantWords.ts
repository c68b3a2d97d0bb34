import { t, useVariant } from '@/ui/translate'
import { i18nService } from '../i18n/i18nService'
import type { SessionUser } from '../session/sessionUser'

export type TenantWord = 'COMPANY' | 'COMPANIES' | 'CONTRACT' | 'CONTRACTS'

/** A tenant that manages itself has facilities where others have companies; texts that name them follow. */
export const useTenantWords = ({ managingEntities: [tenant] }: SessionUser): void =>
  useVariant(tenant?.osgb === false ? 'FACILITY' : undefined)

/** What the user's tenant calls its companies and contracts. */
export const tenantWord = (type: TenantWord): string => t(`TENANT_WORDS.${type}`)

/** The same inside a sentence, where only German keeps the capital. */
export const tenantWordInSentence = (type: TenantWord): string =>
  i18nService.language === 'de' ? tenantWord(type) : tenantWord(type).toLocaleLowerCase(i18nService.locale)
