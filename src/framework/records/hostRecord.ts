import { inject, type InjectionKey, provide } from 'vue'
import type { DetailRecord, EntityDetail } from './entityDetail'

const hostKey: InjectionKey<unknown> = Symbol('record screen')

export const provideHostRecord = <Kind extends DetailRecord>(screen: EntityDetail<Kind>): void =>
  provide(hostKey, screen)

/**
 * The record screen that the calling component is in, if any.
 *
 * @example
 * const host = useHostRecord<Incident>()
 * host?.register({ order: 10, name: t('WITNESS.MULTIPLE_NAME'), save: saveWitnesses })
 */
export const useHostRecord = <Kind extends DetailRecord = DetailRecord>(): EntityDetail<Kind> | undefined =>
  inject(hostKey, undefined) as EntityDetail<Kind> | undefined
