/*
 * Sorts a copy by the locale's rules; "A2" precedes "A10", and items without a name come first.
 */
import { i18nService } from '@/core/i18n/i18nService'

export function byName<Item extends { name?: string }>(items: readonly Item[]): Item[] {
  const { compare } = new Intl.Collator(i18nService.locale, { numeric: true })
  return items.toSorted((one, other) => compare(one.name ?? '', other.name ?? ''))
}
