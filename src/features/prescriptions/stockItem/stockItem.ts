import { get, post } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { dayFormat } from '@/framework/formats'

export const stockItemClass = 'com.halvestor.tulan.model.logistics.stock.StockItem'
export const drugClass = 'com.halvestor.tulan.model.health.examination.Drug'

/** Boxes of one drug, vaccine or serum in the cupboard of a company's health unit. */
export interface StockItem extends TulanRecord {
  /** What is in the boxes; a drug that was typed by hand has only a name. */
  stockableRef?: Partial<EntityReference>
  boxAmount?: number
  description?: string
  expirationDate?: number
  /** The server says whether the date has passed. */
  expired?: boolean
  companyRef?: EntityReference
  departmentRef?: EntityReference
  zoneRef?: EntityReference
  /** In the form only. */
  zoneRefs?: EntityReference[]
}

/** An entry of the stock as lists offer it. */
export const stockLabel = ({ stockableRef, boxAmount = 0, expirationDate }: StockItem): string =>
  `${stockableRef?.name ?? ''} (${boxAmount} - ${dayFormat(expirationDate)})`

/** The health unit's drugs and vaccines, as far as other forms give them out. */
export const stockService = {
  /** What this employee can be given. */
  listFor: (employeeId: string): Promise<StockItem[]> =>
    get(['stock-item/stock-list', employeeId], { cacheable: false }),

  /**
   * Takes boxes out of the stock; either all of it happens or nothing.
   *
   * @example await stockService.remove({ [vaccination.stockId]: vaccination.dosage ?? 1 })
   */
  remove: (amounts: Readonly<Record<string, number>>): Promise<unknown> =>
    post('stock-item/remove', { data: amounts }),
}
