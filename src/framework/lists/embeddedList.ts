import { hasInjectionContext, inject, type InjectionKey, provide } from 'vue'
import type { EntityQuery } from '@/core/records/types'
import type { HeaderButton } from '@/framework/table/headerButtons'

/** What a `RecordTable` hands to the list screen inside it, in place of the screen's own load. */
export interface EmbeddedList {
  readonly rows: readonly object[]
  /** Selects the same rows on the server. */
  readonly query: EntityQuery
  readonly isLoading: boolean
  readonly context: 'ROOT' | 'COMPANY'
  readonly title: string
  readonly emptyText?: string
  readonly buttons?: readonly HeaderButton[]
  reload(): Promise<void>
}

const key: InjectionKey<EmbeddedList> = Symbol('embedded list')

export const provideEmbeddedList = (list: EmbeddedList): void => provide(key, list)

/** Nothing on a list's own page. */
export const useEmbeddedList = (): EmbeddedList | undefined =>
  hasInjectionContext() ? inject(key, undefined) : undefined
