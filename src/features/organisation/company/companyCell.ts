/*
 * Shows one company or a list of them as links in a table cell, separated by commas.
 */
import type { EntityReference } from '@/core/records/types'
import { emptyCell } from '@/framework/renderers/markup'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { RendererKind } from '@/framework/renderers/rendererService'
import { html } from '@/ui/html'

type Shown = string | Partial<EntityReference> | null | undefined

const link = recordLink({ address: (id) => ['company', id], onlyNamed: true })

/** A company or several, each by its id or a reference to it. */
export const companyCell: RendererKind<Shown | Shown[]> = (value, type, row, binding) => {
  // A single value, null included, becomes a list of one and is left to the link; only an empty
  // array has nothing to map and needs the empty cell.
  const companies = Array.isArray(value) ? value : [value]
  if (!companies.length) return emptyCell(type)
  return html`${companies.map((company, index) => html`${index > 0 && ', '}${link(company, type, row, binding)}`)}`
}
