/**
 * The one import that a list begins with.
 *
 * @example
 * import { column, newRecordButton, useListPage } from '@/framework/listScreen'
 */
export * from './anyScreen'
export { useListPage } from './lists/useListPage'
export { openNewRecord } from './router/pageRecords'
export { newRecordButton } from './records/newRecordButton'
export { createButton, type HeaderButton } from './table/headerButtons'
