import { page } from '@/core/page'
import { openDialog } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'

export interface PlayedVideo {
  title: string
  /** Its address on the video platform. */
  path: string
  /** Offers the way to all help videos. */
  showAllButton?: boolean
}

const { VITE_ONBOARDING_VIDEO: onboarding, VITE_GLOBAL_ONBOARDING_VIDEO: globalOnboarding } = import.meta.env

export const videoPlayerService = {
  /** Plays a help video above the page until the user closes it. */
  async showYoutubeVideoInPopup(video: PlayedVideo): Promise<void> {
    const { default: VideoDialog } = await import('./VideoDialog.vue')
    await openDialog(VideoDialog, { ...video })
  },
  /** The first steps, for beginners. */
  async showOnboardingVideo(): Promise<void> {
    const path: string = page.user?.isModuleEnabled('GLOBAL') ? globalOnboarding : onboarding
    if (path) await this.showYoutubeVideoInPopup({ title: t('TOUR.FIRST_STEPS'), path })
  },
}
