import { page } from '@/core/page'
import type { Blueprint } from './blueprint'

/** Whether the user is offered to change a floor plan, or to make a new one. */
export function mayStore(blueprint: Blueprint): boolean {
  const { user } = page
  if (!blueprint._id) return !!user?.hasPermission('BLUEPRINT_CREATE')
  if (!user?.hasPermission('BLUEPRINT_MODIFY_CREATEDBY_SELF')) return false
  const isFree = user.ownedByOrAuthorizedTo(blueprint, 'BLUEPRINT_MODIFY_CREATEDBY_ALL')
  // Only the server knows which of others' records were delegated to the user.
  return isFree || user.isModuleEnabled('AUTHORIZATION_DELEGATION')
}
