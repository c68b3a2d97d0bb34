import type { AppInfo } from '@/core/page'
import type { SessionUser } from '@/core/session/sessionUser'
import type { StateParams } from '@/framework/router/router'

interface Circumstances {
  isOnline: boolean
  /** The user guards the gate and does nothing else here. */
  onlySecurity?: boolean
}

/** Which parts of the header a user gets. */
export function headerParts(user: SessionUser, { isOnline, onlySecurity }: Circumstances) {
  const isRestricted = user.isEmployeeUser() || user.isSubcontractorUser() || !!onlySecurity
  const isFull = isOnline && !isRestricted
  return {
    menu: !isRestricted,
    search: isFull,
    companies: isFull,
    languages: isFull && user.isModuleEnabled('MULTI_LANGUAGE'),
    recorder: isFull,
    help: isFull && user.isModuleEnabled({ not: 'PHARMA' }),
    notifications: isOnline && !user.isEmployeeUser(),
  }
}

export interface HeaderLink {
  label: string
  icon: string
  state: string
  params?: StateParams
}

/** The pages in the user's own menu; on a narrow screen also those that the header has no room for. */
export function userLinks(user: SessionUser, isNarrow: boolean): HeaderLink[] {
  const isEmployee = user.isEmployeeUser()
  const isSubcontractor = user.isSubcontractorUser()
  const links: [isOffered: boolean, link: HeaderLink][] = [
    [isNarrow, { label: 'FRAME.HELP', icon: 'fa-circle-question', state: 'help' }],
    [isNarrow && !isEmployee, { label: 'FRAME.MESSAGES', icon: 'fa-bell', state: 'notifications' }],
    [
      !isSubcontractor,
      { label: 'MYACCOUNT', icon: 'fa-user', state: 'user.main', params: { userId: user.account._id } },
    ],
    [isEmployee, { label: 'NCR.MULTIPLE_NAME', icon: 'fa-circle-exclamation', state: 'home.velshare' }],
    [
      !isEmployee && !isSubcontractor && user.isModuleEnabled('TASKMANAGEMENT'),
      { label: 'MYTASKS', icon: 'fa-square-check', state: 'tasks' },
    ],
    [true, { label: 'ACTIONS.CHANGE_PASSWORD', icon: 'fa-key', state: 'password-change' }],
  ]
  return links.filter(([isOffered]) => isOffered).map(([, link]) => link)
}

/** Recording the screen is offered where the product is shown and tried out. */
export const isForRecording = ({ serverState = 'prod' }: AppInfo = {}): boolean =>
  ['dev', 'test', 'demo'].includes(serverState)
