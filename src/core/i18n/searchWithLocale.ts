import { fold } from '@/ui/fold'

/** What a select list offers. */
export interface ListItem {
  _id?: string
  name?: string
  displayName?: string
  uniqueName?: string
}

export interface SearchOptions<Item> {
  /** Nothing matches until so many letters are typed. */
  minimumLength?: number
  withId?: boolean
  withUniqueName?: boolean
  /** A field whose value is searched too. */
  extraField?: keyof Item
  /** Shows the name as the list does. */
  filter?: (name: string | undefined) => string
}

/** Tells which items of a select list match what was typed. */
export function searchWithLocale<Item extends ListItem>(
  term: string | undefined,
  { minimumLength = 0, withId, withUniqueName, extraField, filter }: SearchOptions<Item> = {},
): (item: Item | undefined) => boolean {
  const typed = fold(term ?? '')

  function textOf(item: Item): string {
    const shown = filter ? filter(item.name) : item.displayName || item.name
    const prefix = withUniqueName ? item.uniqueName : withId ? item._id : undefined
    const text = [prefix, shown].filter(Boolean).join(' - ')
    return extraField ? `${text}-${item[extraField] ?? ''}` : text
  }

  return (item) => {
    if ((term ?? '').length < minimumLength || !(item?.name || item?.uniqueName)) return false
    const text = textOf(item)
    return text !== '' && fold(text).includes(typed)
  }
}
