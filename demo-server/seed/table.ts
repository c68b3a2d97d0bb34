import type { ReferenceList } from '../areas.ts'

/** One line a row, with "|" between its cells. */
export const rowsOf = (text: string): string[][] =>
  text
    .trim()
    .split('\n')
    .map((line) => line.split('|').map((cell) => cell.trim()))

export interface Item {
  _id: string
  name: string
}

type More<Extra> = (id: string, cells: string[], language: string) => Extra

/** Entries of rows such as `id | Turkish | English | …`, in one language; `more` makes fields of what follows. */
export const itemsOf = <Extra extends object = object>(
  text: string,
  language: string,
  more?: More<Extra>,
): (Item & Extra)[] =>
  rowsOf(text).map(([_id = '', turkish = '', english, ...cells]) => {
    const item = { _id, name: language === 'tr' ? turkish : english || turkish }
    return { ...item, ...more?.(_id, cells, language) } as Item & Extra
  })

/** One entry of such rows, as records keep it. */
export const itemOf = (text: string, language: string, id: string): Item =>
  itemsOf(text, language).find(({ _id }) => _id === id)!

/** A list whose names follow the user's language, or its entry with the id that follows the list's name. */
export const named =
  (text: string, more?: More<object>): ReferenceList =>
  ({ language, rest: [id] }) => {
    const items = itemsOf(text, language, more)
    return id === undefined ? items : items.find(({ _id }) => _id === id)
  }
