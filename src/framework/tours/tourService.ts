import { page } from '@/core/page'
import { go } from '@/framework/router/router'
import { openDialog } from '@/ui/dialogs/dialogs'
import { completeTour } from './completeTour'
import { type TourPlan, tourPlans } from './tours'

export interface GuidedTour extends TourPlan {
  /** Opens the user's home and leads through it. */
  start(): Promise<void>
}

async function lead({ steps, onEnd }: TourPlan): Promise<void> {
  const [{ default: TourGuide }, isHome] = await Promise.all([import('./TourGuide.vue'), go('home')])
  if (!isHome) return
  const offered = steps.filter(({ module }) => !module || page.user?.isModuleEnabled(module))
  if (await openDialog<boolean>(TourGuide, { steps: offered })) await onEnd()
}

function start(plan: TourPlan): Promise<void> {
  page.isOnTour = true
  return lead(plan).finally(() => (page.isOnTour = false))
}

const tours: readonly GuidedTour[] = tourPlans.map((plan) => ({ ...plan, start: () => start(plan) }))
const getTour = (id: string): GuidedTour | undefined => tours.find((tour) => tour.id === id)

/** The guided tours through the main page. */
export const tourService = {
  getTour,
  getTours: () => tours,
  /** In the order of the ids; unknown ones are left out. */
  getApplicableTours: (ids: readonly string[]): GuidedTour[] => ids.flatMap((id) => getTour(id) ?? []),
  completeTour,
}
