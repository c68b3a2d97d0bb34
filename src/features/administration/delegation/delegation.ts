import type { AllowedAction } from '@/core/records/approvals'
import type { EntityReference, TulanRecord } from '@/core/records/types'

export const creatorDelegationClass = 'com.halvestor.tulan.model.auth.CreatorAuthorizationDelegation'
export const classDelegationClass = 'com.halvestor.tulan.model.auth.ClassAuthorizationDelegation'

export type GranteeType = 'USER' | 'ROLE'

/** Lets a person, or all who hold a role, change records that aren't theirs. */
export interface Delegation extends TulanRecord {
  /** Stands in for a missing `_class`. */
  type?: string
  allowedActions?: AllowedAction[]
  /** Whose records a creator delegation covers. */
  sourceCreatorRef?: EntityReference
  /** The record type that a class delegation covers. */
  targetEntityClass?: string
  /** The record that an entity delegation covers. */
  relatedEntityRef?: EntityReference
  requestingActorRef?: EntityReference
  requestingRoleRef?: EntityReference & { id?: string }
  untilDate?: number
}

const kinds = { CREATOR: 'Creator', CLASS: 'Class', ENTITY: 'Entity' } as const
export type DelegationKind = keyof typeof kinds

export const kindOfClass = (className = ''): DelegationKind | undefined =>
  (Object.keys(kinds) as DelegationKind[]).find((kind) =>
    className.includes(`${kinds[kind]}AuthorizationDelegation`),
  )

export const kindOf = ({ _class, type }: Delegation) => kindOfClass(_class ?? type)

export function typeKeyOf(className?: string): string | undefined {
  const kind = kindOfClass(className)
  return kind && `AUTHORIZATION_DELEGATION.TYPE.${kind}`
}

export const roleIdOf = (role?: { _id?: string; id?: string } | null) => role?._id ?? role?.id
