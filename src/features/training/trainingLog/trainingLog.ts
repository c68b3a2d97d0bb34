import type { EntityReference, TulanRecord } from '@/core/records/types'
import { createLink, emptyCell } from '@/framework/renderers/markup'
import type { Cell, RenderType } from '@/framework/renderers/rendererService'
import { html, type Html } from '@/ui/html'
import { t } from '@/ui/translate'

/** What the server notes when an employee has passed a session. */
export interface TrainingLog extends TulanRecord {
  /** The session. */
  creatingEntityRef?: EntityReference
  title?: string
  specRef?: EntityReference
  certificationDate?: number
  durationInMinutes?: number
  specCategoryDurations?: { categoryRef?: { _id?: string | number; name?: string }; duration?: number }[]
}

/** A log is called what its session was about. */
export function sessionLink(id: string | undefined, type: RenderType, { title, specRef }: TrainingLog): Cell {
  if (!id) return emptyCell(type)
  const name = title || specRef?.name || t('UNDEFINED')
  return type === 'display' ? createLink({ address: ['training', id], name }) : name
}

/** A line for each topic, with its minutes. */
export function topicLines(topics: TrainingLog['specCategoryDurations']): Html {
  const lines = (topics ?? []).map(({ categoryRef, duration }) => {
    const name = categoryRef && `${categoryRef._id} - ${categoryRef.name}`
    const minutes = !!duration && html` <span class="quiet">(${duration} ${t('FORMS.MINUTE')})</span>`
    return html`<div>${name}${minutes}</div>`
  })
  return html`${lines}`
}
