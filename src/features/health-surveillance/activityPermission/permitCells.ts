import type { ReferenceItem, TulanRecord } from '@/core/records/types'
import { lookups } from '@/framework/renderers/lookups'
import { emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererService'
import { html } from '@/ui/html'

type Code = Partial<ReferenceItem>

/** The list of codes is newer than the names that records keep. */
export const currentName = (id: string | undefined) => lookups.activityPermissionsMap[id ?? '']?.name

type PermitRow = TulanRecord & { dutyId?: string; description?: string }

/** Permits have no page, so their name is no link. */
export const permitName: RendererKind<string | undefined, PermitRow> = (value, type, row) =>
  (value && (currentName(value) || currentName(row.dutyId) || row.name || row.description)) || emptyCell(type)

/** The kinds of work that a record names; one without an id stands for the row itself. */
export const activityCodes: RendererKind<Code | Code[] | null | undefined, Code> = (value, type, row) => {
  const codes = Array.isArray(value) ? value : value ? [value._id ? { name: row.name, ...value } : row] : []
  const names = codes.flatMap(({ _id, name }) => currentName(_id) || name || [])
  if (!names.length) return emptyCell(type)
  if (type !== 'display') return names.join(', ')
  return html`${names.map((name, index) => html`${index > 0 && html`<br />`}${name}`)}`
}
