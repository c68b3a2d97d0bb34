import { inject, type InjectionKey, provide } from 'vue'
import type { DetailRecord, EntityDetail } from './entityDetail'

const hostKey: InjectionKey<unknown> = Symbol('record screen')

export const provideHostRecord = <Kind extends DetailRecord>(screen: EntityDetail<Kind>): void =>
  provide(hostKey, screen)

/** The record screen around a part of it; none around a part that stands alone. */
export const useHostRecord = <Kind extends DetailRecord = DetailRecord>(): EntityDetail<Kind> | undefined =>
  inject(hostKey, undefined) as EntityDetail<Kind> | undefined
