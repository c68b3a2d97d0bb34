import type { StockItem } from '../../stockItem/stockItem'
import { listedDrug, type PrescriptionItem, typedDrug } from '../prescription'

/** Boxes by the id of their stock entry. */
export type Boxes = Readonly<Record<string, number>>

type StockFields = Pick<PrescriptionItem, 'stockId' | 'prescItemAmount'>

export const stockFields = ({ _id, boxAmount = 0 }: StockItem): StockFields => ({
  stockId: _id,
  prescItemAmount: Array.from({ length: boxAmount }, (_, index) => index + 1),
})

/** A line that is given out from this entry. */
export function lineFromStock(item: StockItem): PrescriptionItem {
  const { _id, name = '' } = item.stockableRef ?? {}
  return { ...(_id ? listedDrug({ _id, name }) : typedDrug(name)), ...stockFields(item) }
}

export function boxesIn(lines: readonly PrescriptionItem[] = []): Boxes {
  const boxes: Record<string, number> = {}
  for (const { stockId, amount = 0 } of lines) if (stockId) boxes[stockId] = (boxes[stockId] ?? 0) + amount
  return boxes
}

/** What still has to leave the stock; what was given back stays out, because the boxes were opened. */
export const notTaken = (wanted: Boxes, taken: Boxes): Boxes =>
  Object.fromEntries(
    Object.entries(wanted)
      .map(([id, boxes]) => [id, boxes - (taken[id] ?? 0)] as const)
      .filter(([, boxes]) => boxes > 0),
  )

/** The first line whose entry hasn't as many boxes as all its lines together want. */
export function overdrawn(lines: readonly PrescriptionItem[]): PrescriptionItem | undefined {
  const boxes = boxesIn(lines)
  return lines.find(
    ({ stockId, prescItemAmount }) => stockId && boxes[stockId]! > (prescItemAmount ?? []).length,
  )
}
