import { openDialog } from '@/ui/dialogs'

export interface PlayedVideo {
  title: string
  /** Its address on the video platform. */
  path: string
  /** Offers the way to all help videos. */
  showAllButton?: boolean
}

export const videoPlayerService = {
  /** Plays a help video above the page until the user closes it. */
  async showYoutubeVideoInPopup(video: PlayedVideo): Promise<void> {
    const { default: VideoDialog } = await import('./VideoDialog.vue')
    await openDialog(VideoDialog, { ...video })
  },
}
