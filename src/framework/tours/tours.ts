/*
 * Holds the guided tours as plain data: which element each step points at, which texts it shows
 * and what follows the last step. `tourService` adds a `start` to each plan, filters the steps by
 * module and calls `onEnd` only if the guide reports that the tour was finished.
 */
import type { ModuleCondition } from '@/catalog'
import { page } from '@/core/page'
import { completeTour } from './completeTour'
import { videoPlayerService } from './videoPlayerService'

export interface TourStep {
  /** Id of the element that it points at. */
  target: string
  /** Keys of its texts. */
  title: string
  content: string
  /** Where it stands beside the element. */
  placement: 'top' | 'bottom' | 'left' | 'right'
  /** Milliseconds before it comes up. */
  delay?: number
  /** A click on the element goes on. */
  nextOnTargetClick?: boolean
  /** Only with this module. */
  module?: ModuleCondition
}

export interface TourPlan {
  /**
   * `tourService.getTour` finds the plan by it.
   */
  id: string
  /** Key of its name. */
  name: string
  steps: readonly TourStep[]
  /** Once the last step has been read. */
  onEnd(): void | Promise<void>
}

/**
 * Puts the common prefix before both keys, so `WELCOME` becomes `TOUR.PRODUCT_SHORT_2.WELCOME`.
 * `more` is spread last and would override any of the fields before it.
 */
const short = (
  title: string,
  content: string,
  target: string,
  placement: TourStep['placement'],
  more?: Partial<TourStep>,
): TourStep => ({
  target,
  title: `TOUR.PRODUCT_SHORT_2.${title}`,
  content: `TOUR.PRODUCT_SHORT_2.${content}`,
  placement,
  ...more,
})

export const tourPlans: readonly TourPlan[] = [
  {
    id: 'product_short_tour_2',
    name: 'TOUR.PRODUCT_TOUR',
    steps: [
      short('WELCOME', 'ABOUT', 'header', 'bottom'),
      short('COCKPIT', 'ABOUT_COCKPIT', 'header', 'bottom'),
      short('STATS', 'ABOUT_STATS', 'stats1', 'bottom'),
      short('SUMMARIES', 'SUMMARIES_DESC', 'summaries', 'top'),
      short('SUMMARIES', 'SUMMARIES_TODAY', 'summaries_today', 'right', { nextOnTargetClick: true }),
      short('SUMMARIES', 'SUMMARIES_FUTURE', 'summaries_nextmonth', 'left', { delay: 500 }),
      short('AGENDA', 'AGENDA_BUTTON', 'agenda_button', 'left'),
      short('AUDIT_TITLE', 'AUDIT', 'audit', 'top', { delay: 500, module: 'AUDIT' }),
      short('SIDE_BAR_TITLE', 'SIDE_BAR', 'sidebar', 'right', { delay: 500 }),
      short('SEARCH_BOX_TITLE', 'SEARCH_BOX', 'searchBoxInput', 'bottom'),
      short('SEARCH_BOX_TITLE', 'SEARCH_BOX2', 'searchBoxInput', 'bottom'),
      short('HELP_TITLE', 'HELP', 'header_help', 'left'),
      short('NOTIFICATIONS_TITLE', 'NOTIFICATIONS', 'header_notification_bar', 'left'),
    ],
    async onEnd() {
      // Awaited first, so the tour is noted before a video opens; if this call throws, no video
      // follows.
      await completeTour('product_short_tour_2')
      // Only the first managing entity counts; without a user or an entity the tour ends here.
      if (page.user?.managingEntities[0]?.isTurkey()) await videoPlayerService.showOnboardingVideo()
    },
  },
  {
    id: 'prod-onboard',
    name: 'TOUR.WELCOME.WELCOME',
    steps: [
      {
        target: 'header',
        title: 'TOUR.WELCOME.WELCOME',
        content: 'TOUR.WELCOME.ABOUT',
        placement: 'bottom',
      },
    ],
    // The arrow function keeps the call on `videoPlayerService`, whose method needs `this`. Unlike
    // the tour above, this one isn't noted as completed.
    onEnd: () => videoPlayerService.showOnboardingVideo(),
  },
]
