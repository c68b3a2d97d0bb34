import { page } from '@/core/page'
import { SessionUser } from './sessionUser'

const nobody = new SessionUser({ _id: '', account: { _id: '' } })

/** Whose rights count for the page: without sign-in somebody who has none. Missing until the user is known. */
export const viewer = (): SessionUser | undefined =>
  page.user ?? (page.allowsAnonymousSession ? nobody : undefined)
