import { type Component, shallowReactive } from 'vue'

/** What features make for the dashboard, which does without a part that is missing. */
export interface DashboardParts {
  /** Asks for the permission to show notifications. */
  notificationPermission?: Component
  /** Tells of the phone app. */
  phoneAppSuggestion?: Component
  /** A first video above the figures. */
  onboardingVideo?: Component
}

export const dashboardParts = shallowReactive<DashboardParts>({})
