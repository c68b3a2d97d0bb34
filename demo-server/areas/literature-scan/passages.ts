/** Upper and lower case, whether a text is Turkish or English. */
const anyCase = (word: string) =>
  word
    .replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
    .replace(/[iıİI]/g, '[iıİI]')
    .replace(/\s+/g, '\\s+')

const sentencesOf = (paragraph: string) => paragraph.split(/(?<=[.!?])\s+(?=\p{Lu})/u)

/** The sentences in which one of the keywords begins a word, with every such keyword marked. */
export function findPassages(pages: readonly (readonly string[])[], keywords: readonly string[]): string[] {
  if (!keywords.length) return []
  const longestFirst = keywords.toSorted((a, b) => b.length - a.length).map(anyCase)
  const found = new RegExp(`(?<![\\p{L}\\p{N}])(?:${longestFirst.join('|')})`, 'giu')
  return pages
    .flat()
    .flatMap(sentencesOf)
    .filter((sentence) => sentence.search(found) >= 0)
    .map((sentence) => sentence.replace(found, '<em>$&</em>'))
}
