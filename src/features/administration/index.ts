import { lazyPart } from '@/core/lazyPart'

export { userService } from './user/userService'

/** Given users as a table. */
export const UserList = lazyPart(() => import('./user/UserList.vue'))

/** For a card of the corporate settings that edits one configuration strategy. */
export const ConfigStrategyCard = lazyPart(() => import('./managingEntity/settings/ConfigStrategyCard.vue'))
