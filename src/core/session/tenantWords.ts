import { page } from '@/core/page'
import { t } from '@/ui/translate'

export type TenantWord = 'COMPANY' | 'COMPANIES' | 'CONTRACT' | 'CONTRACTS'

/** What the user's tenant calls its companies and contracts: one that manages itself has facilities. */
export function tenantWord(type: TenantWord): string {
  const isSelfManaged = page.user?.managingEntities[0]?.osgb === false
  return t(`TENANT_WORDS.${isSelfManaged ? 'SELF_MANAGED' : 'SERVICE_PROVIDER'}.${type}`)
}
