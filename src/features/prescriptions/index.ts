import { defineAsyncComponent } from 'vue'

export { signAndSend, type SignedSend } from './signing/signAndSend'
export { openBulkSend } from './ibys/bulkSend'
export type { IbysTransaction } from './ibys/ibys'
export { ibysService } from './ibys/ibysService'
export { ministryButtons } from './ibys/ministryButtons'
export { drugClass, type StockItem, stockItemClass, stockLabel, stockService } from './stockItem/stockItem'

/** Reports a record, or all that a query finds, to the ministry. */
export const SendToIbysButtons = defineAsyncComponent(() => import('./ibys/SendToIbysButtons.vue'))
/** Says how far that has come. */
export const MinisterySendState = defineAsyncComponent(() => import('./ibys/MinisterySendState.vue'))
/** The submissions of one record. */
export const IbysTransactionList = defineAsyncComponent(() => import('./ibys/IbysTransactionList.vue'))
