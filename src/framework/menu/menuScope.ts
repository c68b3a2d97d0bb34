import { pageContext } from '@/core/context'
import { deviceDetectorService } from '@/core/deviceDetector'
import { page } from '@/core/page'
import { useState } from '@/framework/router/router'
import type { MenuScope } from './menuItem'

/** Calls a function of a menu entry; without a user there is no menu and no answer. */
export function evaluate<Value>(read?: (scope: MenuScope) => Value): Value | undefined {
  const { user } = page
  return user && read?.({ ...pageContext, user, state: useState(), isPhone: deviceDetectorService.isPhone })
}
