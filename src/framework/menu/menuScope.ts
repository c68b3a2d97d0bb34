import { pageContext } from '@/core/context'
import { deviceDetectorService } from '@/core/deviceDetector'
import { page } from '@/core/page'
import { useState } from '@/framework/router/router'

const state = useState()

/** The names that the expressions of menu entries can read. */
export const menuScope = {
  export: pageContext,
  deviceDetectorService,
  state,
  get stateParams() {
    return state.params
  },
  get user() {
    return page.user
  },
  get companyName() {
    return page.companyName
  },
  get companiesName() {
    return page.companiesName
  },
  get contractName() {
    return page.contractName
  },
}
