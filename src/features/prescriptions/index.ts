import { lazyPart } from '@/core/lazyPart'

export { openBulkSend } from './ibys/bulkSend'
export { ibysService } from './ibys/ibysService'
export { ministryButtons } from './ibys/ministryButtons'
export { drugNames, type Prescription, prescriptionClass } from './prescription/prescription'
export { type StockItem, stockLabel, stockService } from './stockItem/stockItem'

/** Reports a record, or all that a query finds, to the ministry. */
export const SendToIbysButtons = lazyPart(() => import('./ibys/SendToIbysButtons.vue'))
/** Says how far that has come. */
export const MinisterySendState = lazyPart(() => import('./ibys/MinisterySendState.vue'))
/** The submissions of one record. */
export const IbysTransactionList = lazyPart(() => import('./ibys/IbysTransactionList.vue'))
