import type { HookMatchCriteria, StateObject, TargetState, Transition } from '@uirouter/core'
import { offline } from '@/core/http/hooks'
import { page } from '@/core/page'
import { authService } from '@/core/session/authService'
import { findHome } from '@/core/session/homeService'
import type { SessionUser } from '@/core/session/sessionUser'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { go, useRouter } from '@/framework/router/router'
import { clock } from '@/ui/clock'
import { readProfileCompletion } from './profileCompletion'

const { stateService, transitionService } = useRouter()

const isHome = (state?: StateObject): boolean => state?.name === 'home' || state?.name === 'home.null'
/** Where no work is shown: the page has just been opened, or asks for a new password. */
const isOutside = (state?: StateObject): boolean => !state?.name || state.name === 'password-change'

let newest: Transition | undefined

async function openHome(transition: Transition): Promise<TargetState | false> {
  const { stateName, stateParams } = await findHome()
  // A link that was followed while the page was starting must not be overtaken.
  if (!transition.from().name && transition !== newest) return false
  return stateService.target(stateName, stateParams)
}

/** Without a connection it can't be changed, and the device's copy may be from before the change. */
const needsNewPassword = ({ account, accountOverride }: SessionUser): boolean =>
  !offline.isOffline() && !accountOverride && (account.passwordExpirationDate ?? Infinity) < clock.now()

/** Without a company there is nothing to work on: whoever may, makes the first one. */
async function startWithCompany(user: SessionUser): Promise<void> {
  const completion = await readProfileCompletion(user)
  const hasNone = completion === 'NoCompanyDefined' || completion === 'NoUserAssignment'
  // The counts may come late, when something has been typed already.
  if (!hasNone || !user.hasPermission('COMPANY_CREATE') || hasUnsavedWork()) return
  const wizard = user.isModuleEnabled('PHARMA')
    ? 'new-company-wizard-pharma'
    : 'managing-entity.new-company-wizard-hse'
  await go(wizard, {}, { replace: true })
}

async function comeIn(transition: Transition): Promise<TargetState | void> {
  await authService.user
  const user = page.user!
  if (needsNewPassword(user)) return stateService.target('password-change', { reason: 'expired' })
  // Whoever comes by way of "/" is on the way home.
  const isFirstPage = !transition.from().name && !transition.redirectedFrom()
  if (isFirstPage && transition.to().name === 'home.dashboard' && user.isEmployeeUser())
    return stateService.target('company.list.ncrs')
}

/** Decides where a user begins who opens the page or comes from the new password. */
export function installStartRules(): void {
  const comingIn: HookMatchCriteria = { from: isOutside, to: (state) => !isOutside(state) }
  transitionService.onBefore({}, (transition) => void (newest = transition), { priority: 2 })
  transitionService.onBefore({ to: isHome }, openHome, { priority: 1 })
  transitionService.onBefore(comingIn, comeIn)
  transitionService.onSuccess(comingIn, () => void startWithCompany(page.user!))
}
