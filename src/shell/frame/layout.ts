import { computed } from 'vue'
import { offline } from '@/core/http/hooks'
import { page } from '@/core/page'
import { isUserEmployeeUser } from '@/core/session/access/userNcrRoleControl'
import { useState } from '@/framework/router/router'

const state = useState()

export const isOnline = computed(() => !offline.isOffline())

/** Ordinary employees get a simpler frame around their own area. Neither is true until the user is known. */
export const isSelfService = computed(isUserEmployeeUser)
export const isStandard = computed(() => !!page.user && !isSelfService.value)

export const hasSideMenu = computed(
  () => isStandard.value && !page.onlySecurity && !state.data.sidebar?.disabled,
)
