import { isChooser } from '@/framework/menu/destination'
import { go } from '@/framework/router/router'
import { events } from '@/ui/events'
import type { StockItem } from './stockItem'

const form = 'employee.new-prescription'
let drugFromStock: StockItem | undefined

/** Opens a new prescription with this drug, once the user has said for whom. */
export async function giveByPrescription(item: StockItem): Promise<void> {
  drugFromStock = item
  // Whoever goes elsewhere has given it up.
  const stop = events.on('state-change-success', ({ state }) => {
    if (isChooser(state)) return
    stop()
    if (state !== form && drugFromStock === item) drugFromStock = undefined
  })
  const stateParams = JSON.stringify({ companyId: item.companyRef?._id })
  await go('redirect.employee', { state: form, stateParams })
}

/** For the form of a new prescription; the drug is handed over once. */
export function takeDrugFromStock(): StockItem | undefined {
  const item = drugFromStock
  drugFromStock = undefined
  return item
}
