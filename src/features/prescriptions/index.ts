import { defineAsyncComponent } from 'vue'

export { openBulkSend } from './ibys/bulkSend'
export { ibysService } from './ibys/ibysService'
export { ministryButtons } from './ibys/ministryButtons'
export { drugNames, type Prescription, prescriptionClass } from './prescription/prescription'
export { type StockItem, stockLabel, stockService } from './stockItem/stockItem'

/** Reports a record, or all that a query finds, to the ministry. */
export const SendToIbysButtons = defineAsyncComponent(() => import('./ibys/SendToIbysButtons.vue'))
/** Says how far that has come. */
export const MinisterySendState = defineAsyncComponent(() => import('./ibys/MinisterySendState.vue'))
/** The submissions of one record. */
export const IbysTransactionList = defineAsyncComponent(() => import('./ibys/IbysTransactionList.vue'))
