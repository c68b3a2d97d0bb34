/*
 * Loads the body parts and dangers that a definition can name, and tells whether a definition
 * covers a given pair of them.
 */
import { entityService } from '@/core/records/entityService'
import { labelService } from '@/framework/modules/labels'
import type { BodyPart, Danger, PersonalProtectiveEquipmentSpec } from './ppeSpec'

export const withDisplayName = (part: BodyPart): BodyPart => ({
  ...part,
  nameToDisplay: labelService.label('ppeBodyPart', part.name),
})

export const readDangers = () => entityService.getReferenceList<Danger[]>('dangers')
export const readBodyParts = async () =>
  (await entityService.getReferenceList<BodyPart[]>('ppebodyparts')).map(withDisplayName)

/**
 * Flattens away the group level: groups holding [a, b] and [c] give [a, b, c]. Missing `children`
 * at either level count as empty.
 */
export const dangersOf = ({ children: groups = [] }: Danger): Danger[] =>
  groups.flatMap(({ children = [] }) => children)

/** A definition keeps the names of its dangers in the language of whoever wrote it. */
const isSameDanger = (one: Danger, other: Danger) =>
  one.name === other.name || (!!one._id && one._id === other._id)

/**
 * Both lists must match, so a definition without parts or without dangers protects nothing. Parts
 * are compared by name alone.
 */
export const protects = (spec: PersonalProtectiveEquipmentSpec, part: BodyPart, danger: Danger): boolean =>
  !!spec.relatedParts?.some(({ name }) => name === part.name) &&
  !!spec.relatedDangers?.some((own) => isSameDanger(own, danger))
