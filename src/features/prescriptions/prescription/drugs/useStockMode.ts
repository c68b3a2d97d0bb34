import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { RestFailure } from '@/core/http/myrest'
import { repeats } from '@/core/http/repeats'
import { useFormCondition } from '@/framework/fields/formCondition'
import { confirm, openRecordDialog, page, t, useRead } from '@/framework/recordScreen'
import { isLost } from '@/framework/records/lifeCycle/draft'
import { ask } from '@/ui/dialogs/dialogs'
import { usePause } from '@/ui/dialogs/pause'
import { takeDrugFromStock } from '../../stockItem/handOver'
import { type Boxes, type StockItem, stockItemClass, stockService } from '../../stockItem/stockItem'
import { boxesIn, drugOf, entryFor, lineFromStock, most, notTaken, overdrawn, stockFields } from './fromStock'
import type { HostPrescription } from '../useHostPrescription'

const stockModule = 'STOCK_ITEM'

/** Lets a prescription be filled from the health unit's own stock, and takes the boxes out once it is stored. */
export function useStockMode({ record, screen, isEdited }: HostPrescription) {
  const user = page.user!
  const isOffered = user.isModuleEnabled(stockModule) && user.hasPermission('STOCK_ITEM_LIST')
  const isOn = ref(false)
  const atPause = usePause()
  /** Chosen in the stock's own list; the user has only named the employee since. */
  let given = isOffered && screen.isNew && screen.place === 'page' ? takeDrugFromStock() : undefined

  const entries = useRead(
    () => isOn.value && record.employeeRef?._id,
    (employeeId) => stockService.listFor(employeeId),
  )

  const add = (item: StockItem) => (record.items = [lineFromStock(item), ...(record.items ?? [])])

  function turn(on: boolean): void {
    isOn.value = on
    record.items = []
    record.stock = { removeFromStock: on }
  }

  /** Prescribes the drug that was chosen in the stock's list. The employee may belong to another company. */
  function addGiven(found: readonly StockItem[] = []): void {
    if (!given) return
    const item = found.find(({ _id }) => _id === given?._id)
    record.items = [item ? lineFromStock(item) : drugOf(given), ...(record.items ?? [])]
    given = undefined
  }

  /** The company has nothing in stock: the user adds something, or goes on without. */
  async function fillStock(): Promise<void> {
    const wantsToAdd = await ask({
      when: atPause(() => isOn.value && entries.data?.length === 0),
      title: t('HSE_PRESCRIPTION.STOCK.EMPTY_TITLE'),
      message: t('HSE_PRESCRIPTION.STOCK.EMPTY'),
      dismissible: false,
      buttons: [
        { label: t('HSE_PRESCRIPTION.STOCK.WITHOUT'), value: false },
        ...(user.hasPermission('STOCK_ITEM_CREATE')
          ? [{ label: t('STOCK_ITEM.ACTIONS.ADD'), value: true, style: 'primary' as const }]
          : []),
      ],
    })
    if (wantsToAdd === undefined) return
    const { companyRef } = record
    const saved = wantsToAdd
      ? ((await openRecordDialog(stockItemClass, { companyRef }, { title: t('STOCK_ITEM.ACTIONS.ADD') })) as
          | StockItem
          | undefined)
      : undefined
    if (saved) {
      given = undefined
      entries.data = [saved]
      add(saved)
      return
    }
    turn(false)
    addGiven()
  }

  watch(
    () => entries.data,
    (found, before) => {
      if (!found || before) return
      if (found.length) addGiven(found)
      else void fillStock()
    },
  )
  // Templates and earlier prescriptions name drugs, but not the boxes that these come from.
  watch(
    () => isOn.value && entries.data && record.items,
    (lines) => {
      for (const line of lines || []) {
        const entry = line.stockId ? undefined : entryFor(line, entries.data ?? [])
        if (entry) Object.assign(line, stockFields(entry))
      }
    },
  )
  const notInStock = computed(() =>
    isOn.value && entries.data ? (record.items ?? []).filter(({ stockId }) => !stockId) : [],
  )
  if (given) {
    Object.assign((record.medulaInfo ??= {}), { goingToBeSent: false })
    turn(true)
  }

  let taken: Boxes = {}
  /** A try whose answer was lost: its boxes, all that are given out with them, and what the stock held before. */
  let lost: { boxes: Boxes; given: Boxes; before: Boxes } | undefined
  watch(
    isEdited,
    (isOpen) => {
      if (!isOpen) return void (isOn.value = false)
      taken = screen.isNew ? {} : boxesIn(record.items)
      record.stock = { removeFromStock: isOn.value }
    },
    { immediate: true },
  )
  onScopeDispose(
    screen.register({
      order: 1,
      name: t('STOCK_ITEM.MULTIPLE_NAME'),
      changed: () => Object.keys(notTaken(boxesIn(record.items), taken)).length > 0,
      async save(_record, stored) {
        // A colleague has taken out what the record had before this save.
        taken = most(taken, boxesIn(stored?.items))
        if (lost && (await stockService.isWithout(lost.boxes, lost.before))) {
          taken = most(taken, lost.given)
          repeats.endEntry(lost.boxes)
          lost = undefined
        }
        // What was typed since the record was sent goes with the next save.
        const given = boxesIn(screen.stored.items)
        const boxes = notTaken(given, taken)
        if (!Object.keys(boxes).length) return
        const before = { ...(await stockService.count(Object.keys(boxes))), ...lost?.before }
        await stockService.remove(boxes, before).catch((failure: unknown) => {
          if (isLost(failure)) lost = { boxes, given, before }
          else if (failure instanceof RestFailure && failure.isRefusal) lost = undefined
          throw failure
        })
        lost = undefined
        taken = most(taken, given)
      },
    }),
  )

  const problem = () => {
    const line = isOn.value ? overdrawn(record.items ?? []) : undefined
    return (
      line && t('HSE_PRESCRIPTION.STOCK.TOO_FEW', { name: line.name, count: line.prescItemAmount?.length })
    )
  }
  useFormCondition({ name: 'stock', label: t('STOCK_ITEM.MULTIPLE_NAME'), problem })

  return reactive({
    isOffered,
    isOn,
    entries,
    add,
    notInStock,
    problem,
    /** All drugs go: those of the one list are not those of the other. */
    async switchTo(on: boolean): Promise<void> {
      const agrees =
        !record.items?.length ||
        (await confirm({
          message: t('HSE_PRESCRIPTION.STOCK.SWITCH'),
          confirmLabel: t('ACTIONS.REMOVE'),
          cancelLabel: t('ACTIONS.CANCEL'),
          destructive: true,
        }))
      if (agrees) turn(on)
    },
  })
}
