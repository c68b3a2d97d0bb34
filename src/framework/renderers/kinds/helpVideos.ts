/*
 * Turns a video into a link with the `click-video` action and its id, which the page's click
 * listener hands on.
 */
import { html } from '@/ui/html'
import { t } from '@/ui/translate'
import { actionLink, emptyCell, shortened } from '../markup'
import type { ListItem, RendererKind } from '../rendererKind'

const longestName = 30

/** A link that plays a help video. */
export const helpVideo: RendererKind<ListItem | null | undefined> = (video, type) => {
  if (!video) return emptyCell(type)
  const { _id, name = '' } = video
  // Sorting and searching use the full name, not the shortened one.
  if (type !== 'display') return name || t('UNDEFINED')
  return actionLink('click-video', { 'video-id': _id }, html`${shortened(name, longestName)}`)
}
