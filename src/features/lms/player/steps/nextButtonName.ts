import { t } from '@/ui/translate'
import type { LmsPlayerApi } from '../playerApi'

/** What the button says that leads on, for texts that name it. */
export const nextButtonName = ({ isOnLastPlaybackFrame }: LmsPlayerApi): string =>
  t(isOnLastPlaybackFrame ? 'LMS_COURSE.PLAYER_FINISH' : 'LMS_COURSE.PLAYER_NEXT')
