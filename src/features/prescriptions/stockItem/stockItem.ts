import { entityService } from '@/core/records/entityService'
import { get, otherwise, post } from '@/core/records/requests'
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

/** Boxes by the id of their stock entry. */
export type Boxes = Readonly<Record<string, number>>

/** The health unit's drugs and vaccines, as far as other forms give them out. */
export const stockService = {
  /** What this employee can be given. */
  listFor: (employeeId: string): Promise<StockItem[]> =>
    get(['stock-item/stock-list', employeeId], { cacheable: false }),

  /** How many boxes these entries hold; nothing where that can't be read. */
  async count(ids: string[]): Promise<Boxes> {
    const wanted = { ids, fields: ['boxAmount'], notPaged: true }
    const items = await entityService
      .queryList<StockItem>('stock-item', wanted, { showError: false })
      .catch(otherwise([]))
    return Object.fromEntries(items.map(({ _id, boxAmount = 0 }) => [_id, boxAmount]))
  },

  /** These boxes, and no others, have left since the stock was counted `before`. */
  async isWithout(amounts: Boxes, before: Boxes): Promise<boolean> {
    const ids = Object.keys(amounts)
    const left = await stockService.count(ids)
    return ids.every((id) => left[id] === before[id]! - amounts[id]!)
  },

  /**
   * Takes boxes out of the stock; either all of it happens or nothing. Whoever tries again after a lost answer says
   * what was there `before` the first try.
   *
   * @example await stockService.remove({ [vaccination.stockId]: vaccination.dosage ?? 1 })
   */
  async remove(amounts: Boxes, before?: Boxes): Promise<void> {
    const full = before ?? (await stockService.count(Object.keys(amounts)))
    const findOutcome = async () => (await stockService.isWithout(amounts, full)) && amounts
    await post('stock-item/remove', { data: amounts, findOutcome })
  },
}
