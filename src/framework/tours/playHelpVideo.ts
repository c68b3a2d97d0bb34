import { t } from '@/ui/translate'
import type { ActionData } from '../renderers/cellActions'
import { lookups } from '../renderers/lookups'
import { videoPlayerService } from './videoPlayerService'

/** Handles a click on a cell of the kind `VIDEO`. */
export function playHelpVideo({ videoId = '' }: ActionData): void {
  const video = lookups.videos[videoId]
  if (!video) return
  const title = `${t('BOOTBOX.TRAINING_VIDEOS')} - ${video.name}`
  void videoPlayerService.showYoutubeVideoInPopup({ title, path: video.path, showAllButton: true })
}
