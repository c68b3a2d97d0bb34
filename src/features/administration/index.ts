import { defineAsyncComponent } from 'vue'

export { userService } from './user/userService'

/** Given users as a table. */
export const UserList = defineAsyncComponent(() => import('./user/UserList.vue'))

/** For a card of the corporate settings that edits one configuration strategy. */
export const ConfigStrategyCard = defineAsyncComponent(
  () => import('./managingEntity/settings/ConfigStrategyCard.vue'),
)
