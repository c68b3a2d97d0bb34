import { html } from '@/ui/html'
import { t } from '@/ui/translate'
import { onCellAction } from '../cellActions'
import { lookups } from '../lookups'
import { actionLink, emptyCell, shortened } from '../markup'
import type { ListItem, RendererKind } from '../rendererKind'

interface PlayedVideo {
  title: string
  path: string
}

/** Until the page has a player, videos open beside it. */
let play = ({ path }: PlayedVideo): void => void open(path, '_blank', 'noopener')

/** Says how the help videos in cells are played. */
export function playHelpVideosWith(player: (video: PlayedVideo) => void): void {
  play = player
}

onCellAction('click-video', ({ videoId = '' }) => {
  const video = lookups.videos[videoId]
  if (video) play({ title: `${t('BOOTBOX.TRAINING_VIDEOS')} - ${video.name}`, path: video.path })
})

const longestName = 30

/** A link that plays a help video. */
export const helpVideo: RendererKind<ListItem | null | undefined> = (video, type) => {
  if (!video) return emptyCell(type)
  const { _id, name = '' } = video
  if (type !== 'display') return name || t('UNDEFINED')
  return actionLink('click-video', { 'video-id': _id }, html`${shortened(name, longestName)}`)
}
