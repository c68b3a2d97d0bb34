import type { Boxes, StockItem } from '../../stockItem/stockItem'
import { drugKey, listedDrug, type PrescriptionItem, typedDrug } from '../prescription'

type StockFields = Pick<PrescriptionItem, 'stockId' | 'prescItemAmount'>

export const stockFields = ({ _id, boxAmount = 0 }: StockItem): StockFields => ({
  stockId: _id,
  prescItemAmount: Array.from({ length: boxAmount }, (_, index) => index + 1),
})

/** A line with the drug of this entry, which isn't given out from it yet. */
export function drugOf({ stockableRef }: StockItem): PrescriptionItem {
  const { _id, name = '' } = stockableRef ?? {}
  return _id ? listedDrug({ _id, name }) : typedDrug(name)
}

export const lineFromStock = (item: StockItem): PrescriptionItem => ({
  ...drugOf(item),
  ...stockFields(item),
})

/** The entry that a line's drug can be given out from: of those with enough boxes the one that expires first. */
export function entryFor(line: PrescriptionItem, entries: readonly StockItem[]): StockItem | undefined {
  const [key, boxes] = [drugKey(line), line.amount ?? 1]
  const fitting = entries
    .filter((entry) => drugKey(drugOf(entry)) === key)
    .toSorted((one, other) => (one.expirationDate ?? Infinity) - (other.expirationDate ?? Infinity))
  return fitting.find(({ boxAmount = 0 }) => boxAmount >= boxes) ?? fitting[0]
}

export function boxesIn(lines: readonly PrescriptionItem[] = []): Boxes {
  const boxes: Record<string, number> = {}
  for (const { stockId, amount = 0 } of lines) if (stockId) boxes[stockId] = (boxes[stockId] ?? 0) + amount
  return boxes
}

/** Of each entry the more that either names. */
export function most(one: Boxes, other: Boxes): Boxes {
  const ids = Object.keys({ ...one, ...other })
  return Object.fromEntries(ids.map((id) => [id, Math.max(one[id] ?? 0, other[id] ?? 0)]))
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
