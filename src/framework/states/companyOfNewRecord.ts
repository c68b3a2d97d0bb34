import type { CompanyRecord } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import { pageContext } from '@/core/context'
import { openDialog } from '@/ui/dialogs/dialogs'

/**
 * Whose record a dialog makes when its caller doesn't say: that of the company which the page is about, or of the
 * user's only one. Otherwise the user is asked; nothing when they gave up.
 */
export async function companyOfNewRecord(): Promise<CompanyRecord | undefined> {
  if (pageContext.company) return pageContext.company
  const companies = await companyService.getAuthorizedCompanies({ onlyNameAndId: true })
  if (companies.length === 1) return companies[0]
  const { default: CompanyQuestion } = await import('./CompanyQuestion.vue')
  return openDialog(CompanyQuestion, { companies })
}
