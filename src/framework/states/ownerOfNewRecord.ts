import type { CompanyRecord } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import { pageContext } from '@/core/context'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import type { ManagingEntity } from '@/core/tenants/managingEntity'
import { useState } from '@/framework/router/router'
import { openDialog } from '@/ui/dialogs/dialogs'

async function ask<Owner>(owners: Owner[], title: string, label: string): Promise<Owner | undefined> {
  if (owners.length === 1) return owners[0]
  const { default: OwnerQuestion } = await import('./OwnerQuestion.vue')
  return openDialog(OwnerQuestion, { owners, title, label })
}

/** Lists to choose from have names alone; whoever refers to the company needs its code too. */
export const wholeCompany = async <Chosen extends { _id?: string }>(
  chosen: Chosen | undefined,
): Promise<Chosen | undefined> =>
  chosen && ((await entityService.findById<Chosen>('company', chosen._id, { showError: false })) ?? chosen)

/**
 * Whose record a dialog makes when its caller doesn't say: that of the company which the page is about, or of the
 * user's only one. Otherwise the user is asked; nothing when they gave up.
 */
export async function companyOfNewRecord(): Promise<CompanyRecord | undefined> {
  if (pageContext.company) return pageContext.company
  const companies = await companyService.getAuthorizedCompanies({ onlyNameAndId: true })
  return wholeCompany(await ask(companies, 'REDIRECTION.CHOOSE.COMPANY', 'COMPANY.NAME'))
}

/** The same for a record of a whole tenant. */
export async function tenantOfNewRecord(ownerId?: string): Promise<ManagingEntity | undefined> {
  const user = await knownUser()
  const id = ownerId ?? pageContext.company?.ownerId ?? useState().params.managingEntityId
  const tenant = user.getManagingEntity(id ?? '')
  return tenant ?? ask(user.managingEntities, 'REDIRECTION.CHOOSE.MANAGING_ENTITY', 'ORGANIZATION')
}
