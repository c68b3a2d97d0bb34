import type { AllowedAction } from '@/core/records/approvals'
import { codeText } from '@/ui/translate'
import { type Delegation, type GranteeType, kindOf, roleIdOf } from './delegation'

export const granteeTypeOf = ({ requestingRoleRef }: Delegation): GranteeType =>
  roleIdOf(requestingRoleRef) ? 'ROLE' : 'USER'

export const roleNameOf = (role: NonNullable<Delegation['requestingRoleRef']>): string =>
  role.name || codeText(`BACKEND.ROLE.${roleIdOf(role)}`)

export const actionsOrDefault = (actions?: AllowedAction[]): AllowedAction[] =>
  actions?.length ? actions : ['MODIFY']

/** Without what was entered for another kind of delegation or of grantee. */
export function delegationToSave(delegation: Delegation, granteeType?: GranteeType): Delegation {
  const saved = { ...delegation, allowedActions: actionsOrDefault(delegation.allowedActions) }
  if (kindOf(saved) === 'CREATOR') {
    delete saved.targetEntityClass
    delete saved.requestingRoleRef
  } else if (kindOf(saved) === 'CLASS') {
    delete saved.sourceCreatorRef
    delete saved[granteeType === 'ROLE' ? 'requestingActorRef' : 'requestingRoleRef']
  }
  return saved
}
