/*
 * Manages the drugs and vaccines that an infirmary has in stock, from import and editing to
 * handing boxes out. Created and edited items pass through completed, which brings the name, the
 * product reference and the expired flag into line with each other. The stock list offers what can
 * still be used at an employee's company, and the remove route lowers the amounts. That route
 * works in two passes, first checking and then storing.
 */
import { isOver } from '../../../src/core/days.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { at, daysAgo } from '../../seed/random.ts'
import { Fault } from '../general/imports.ts'
import { drugs, vaccineNames } from './medicine.ts'

const path = 'stock-item'
const drugClass = 'com.halvestor.tulan.model.health.examination.Drug'
const vaccineClass = 'com.halvestor.tulan.model.health.vaccination.Vaccine'

interface StockItem extends StoredRecord {
  stockableRef?: Partial<Reference>
  boxAmount?: number
  expirationDate?: number
}

const plain = (text: unknown) => String(text ?? '').toLocaleLowerCase('tr')
const hasExpired = ({ expirationDate = 0 }: Partial<StockItem>) => isOver(expirationDate)

/** A drug of the list, or one that only has a name. */
function drugNamed(name: string): Partial<Reference> {
  // The comparison ignores case. A match takes over the id and the spelling of the list; otherwise
  // the reference carries no _id.
  const known = [...drugs, ...vaccineNames].find((drug) => plain(drug.name) === plain(name))
  return known ? { _id: known._id, name: known.name, type: drugClass } : { name, type: drugClass }
}

/** The name is the drug's; one that was corrected in an import is another drug. */
function completed(sent: StockItem): StockItem {
  // If no name was sent, the name of the reference is used and the reference stays. If the name
  // differs, say “B” beside a reference to “A”, the reference is looked up again for “B”. The
  // expired flag is worked out anew and overrides whatever was sent.
  const { name = sent.stockableRef?.name } = sent
  const stockableRef = sent.stockableRef?.name === name ? sent.stockableRef : drugNamed(String(name))
  return { ...sent, name, stockableRef, expired: hasExpired(sent) }
}

/**
 * Zero is allowed, as an empty shelf is still a stock item. “12” gives 12, while “2.5”, “-1” and
 * “abc” raise a Fault worded in both languages.
 */
function readBoxes(text: string): number {
  const boxes = Number(text)
  if (Number.isInteger(boxes) && boxes >= 0) return boxes
  throw new Fault([`“${text}” bir kutu sayısı değil.`, `“${text}” is no number of boxes.`])
}

export default defineArea({
  reports: {
    STOCK_ITEM: ({ list }) => ({ statValues: [{ name: 'STOCK_ITEM.MULTIPLE_NAME', value: list.length }] }),
  },
  afterCreate: { [path]: (created, _records, { store }) => void store.put(path, completed(created)) },
  imports: {
    [path]: {
      readers: () => ({ boxAmount: readBoxes, stockableRef: drugNamed }),
      // Takes the name from the resolved reference, so both agree and completed keeps that
      // reference after creation.
      finish: (row) => ({ ...row, name: (row.stockableRef as Reference).name }),
    },
  },
  routes(app, { store }) {
    app.put(`/tulan/${path}`, async (c) => {
      const sent = await c.req.json<StockItem>()
      // The response carries the completed item, so a changed name comes back with its new
      // reference.
      return c.json(c.var.records.update(path, completed(sent)))
    })

    app.get(`/tulan/${path}/stock-list/:employeeId`, (c) => {
      const { records } = c.var
      records.demand('STOCK_ITEM_LIST')
      const { companyRef } = records.get('employee', c.req.param('employeeId'))
      // Expiry is worked out from the date at the moment of asking, since the stored flag dates
      // from the last save and an item may have run out since.
      const usable = records
        .query<StockItem>(path, { companyIds: [(companyRef as Reference)._id] })
        .filter((item) => !hasExpired(item) && Number(item.boxAmount) > 0)
      return c.json(
        usable.map(({ _id, stockableRef, boxAmount, expirationDate }) => ({
          _id,
          stockableRef,
          boxAmount,
          expirationDate,
        })),
      )
    })

    // Whoever gives drugs out may take them from boxes that a colleague has put there.
    app.post(`/tulan/${path}/remove`, async (c) => {
      const { records } = c.var
      records.demand('STOCK_ITEM_MODIFY_CREATEDBY_SELF')
      // The body maps item ids to the boxes taken. Keys of an object are distinct, so no item is
      // lowered twice from the same starting amount.
      const amounts = Object.entries(await c.req.json<Record<string, number>>())
      // Nothing is written in this pass, so a refusal for one item leaves all the others as they
      // were. Taking 5 from 4 boxes gives -1 and is refused with the item's name; taking 4 leaves
      // 0, which is allowed.
      const lowered = amounts.map(([id, amount]): StockItem => {
        const item = records.get<StockItem>(path, id)
        if (!Number.isInteger(amount) || amount < 1) throw new Refusal(400, 'MALFORMED_REQUEST')
        const boxAmount = Number(item.boxAmount) - amount
        if (boxAmount < 0) throw new Refusal(409, 'STOCK_INSUFFICIENT', [item.name])
        return { ...item, boxAmount }
      })
      // Reached once all amounts have passed. The items go straight to the store, not through
      // records.update.
      for (const item of lowered) store.put(path, item)
      return c.json({ success: true })
    })
  },
  seeds: {
    stock: {
      after: ['health'],
      fill({ samples, sites }) {
        for (const site of sites.filter(({ language }) => language === 'tr')) {
          // A negative expiresIn means already expired: -20 becomes a date 20 days ago with the
          // flag set. The creator and creation date come after the fields, so the fields can't
          // replace them.
          const add = (product: Reference, type: string, expiresIn: number, fields: Partial<StockItem>) =>
            samples.of(path, site, {
              name: product.name,
              stockableRef: { _id: product._id, name: product.name, type },
              expirationDate: daysAgo(-expiresIn),
              expired: expiresIn < 0,
              ...fields,
              createdByRef: site.doctor,
              creationDate: at(200, 14),
            })
          const { chance } = site
          drugs.slice(0, 6).forEach((drug, index) =>
            // One box has been forgotten, and one drug has run out.
            add(drug, drugClass, index === 5 ? -20 : chance.number(40, 500), {
              boxAmount: index === 4 ? 0 : chance.number(4, 24),
            }),
          )
          for (const vaccine of vaccineNames.slice(0, 4))
            add(vaccine, vaccineClass, chance.number(60, 400), {
              boxAmount: chance.number(5, 30),
              description: 'Buzdolabında, 2-8 °C',
            })
        }
      },
    },
  },
})
