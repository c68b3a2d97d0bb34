/*
 * Draws the cells about people: their roles, how much they work, and the trainer of a record. The
 * renderers are independent; each gets a raw value with a render type and returns text or HTML,
 * with the empty cell for work or a trainer that is missing.
 */
import type { EntityReference } from '@/core/records/types'
import { html } from '@/ui/html'
import { codeText, t } from '@/ui/translate'
import { createLink, emptyCell } from '../markup'
import type { RendererKind } from '../rendererKind'

type RoleIds = string | readonly string[] | Readonly<Record<string, string>> | null | undefined

/** Everybody has one of them. */
const unnamedRoles = new Set(['DEFAULT_USER_MANAGED_MANENT', 'DEFAULT_USER'])

/**
 * An object counts by its values only, so its keys don't matter.
 */
export const userRoles: RendererKind<RoleIds, { type?: string }> = (value, _type, { type = '' }) => {
  const ids = typeof value === 'string' ? [value] : Object.values(value ?? {})
  // Only a user without any ids gets this label; one with just `DEFAULT_USER` has an id, which is
  // filtered out below and leaves an empty text.
  if (!ids.length && type.includes('LimitedUser')) return t('BACKEND.ROLE.LIMITED_SAFETY')
  return ids
    .filter((id) => id && !unnamedRoles.has(id))
    .map((id) => codeText(`BACKEND.ROLE.${id}`))
    .join(', ')
}

interface WorkDedication {
  _class?: string
  totalMinutesPerMonth?: number
}

export const workDedication: RendererKind<WorkDedication | null | undefined> = (value, type) => {
  if (value?._class === '.FullTimeWorkDedication') return t('LIST.USER.FULL_TIME')
  if (value?._class !== '.PartTimeWorkDedication') return emptyCell(type)
  const minutes = `${value.totalMinutesPerMonth} ${t('LIST.USER.MINS_PER_MONTH')}`
  return html`${t('LIST.USER.PART_TIME')} <small class="quiet">(${minutes})</small>`
}

/** Only trainers who are users have a page. */
export const trainer: RendererKind<EntityReference | null | undefined> = (value, type) => {
  if (!value) return emptyCell(type)
  const { _id, name } = value
  if (type !== 'display') return name || t('UNDEFINED')
  if (value.type === 'MANAGING_USER') return createLink({ address: ['user', _id], name })
  return name || emptyCell(type)
}
