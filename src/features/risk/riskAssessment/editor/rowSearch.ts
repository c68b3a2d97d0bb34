import { fold } from '@/ui/fold'
import { ancestorsOf, arrayToString, descendantsOf, isItem, type TreeElement } from '../tree/elements'

const isText = ({ valueType = 'TEXT' }: TreeElement) => valueType === 'TEXT'

/** A row is found by its own texts, and by the names of its headers. */
function textOf(element: TreeElement): string {
  const items = isItem(element) ? [element] : element.children.filter(isText)
  const names = [element, ...ancestorsOf(element).filter(({ parent }) => parent)].map(({ name }) => name)
  return fold([...items.map(({ value }) => arrayToString(value)), ...names].join(' '))
}

/** The keys of the rows and items that hold every word and pass the test, and of the headers above them. */
export function findMatches(
  root: TreeElement,
  text: string,
  passes: (element: TreeElement) => boolean,
  showDisabled: boolean,
): Set<number> {
  const words = fold(text).split(/\s+/).filter(Boolean)
  const found = descendantsOf(root, showDisabled).filter((element) => {
    if ((element.kind !== 'row' && !isItem(element)) || !passes(element)) return false
    const own = words.length ? textOf(element) : ''
    return words.every((word) => own.includes(word))
  })
  return new Set(found.flatMap((element) => [element, ...ancestorsOf(element)]).map(({ key }) => key))
}
