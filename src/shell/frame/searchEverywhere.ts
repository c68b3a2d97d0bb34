import { shallowReactive } from 'vue'
import { myrest } from '@/core/http/myrest'
import { topMenuService } from '@/framework/menu/topMenuService'
import { clock } from '@/ui/clock'
import { fold } from '@/ui/fold'
import { type FoundGroup, type ResultBlock, resultBlocks } from './searchGroups'

const typingPause = 500
const isLongEnough = (text: string) => text.trim().length >= 3

/** Undefined when the server can't tell. */
async function findOnServer(text: string): Promise<FoundGroup[] | undefined> {
  const { ok, data } = await myrest<FoundGroup[] | null>({
    method: 'POST',
    root: 'tulan',
    segments: ['search-everywhere', 'query'],
    data: { text },
  })
  return ok && Array.isArray(data) ? data : undefined
}

/** The menu's entries with all the words in their labels; what stands in several branches comes once. */
async function findInMenu(text: string) {
  const words = fold(text).split(/\s+/)
  const { itemsList } = await topMenuService.topMenu
  const seen = new Set<string>()
  return itemsList.filter(({ resolved: { label, href } }) => {
    const folded = fold(label)
    if (!href || !words.every((word) => folded.includes(word))) return false
    const entry = `${label} ${href}`
    return !seen.has(entry) && seen.add(entry)
  })
}

let stopTimer = () => {}
let lastSearch = 0

/** The header's search: pages of the menu and whatever in the tenant has the text in its name. */
export const searchEverywhere = shallowReactive({
  text: '',
  /** Missing until a search has its answer. */
  result: undefined as ResultBlock[] | undefined,
  /** Also while the user types: what is shown then is of the text before. */
  isSearching: false,

  /** Searches once the user stops typing. */
  type(text: string): void {
    this.text = text
    this.isSearching = isLongEnough(text)
    stopTimer()
    stopTimer = clock.after(typingPause, () => void this.search())
  },

  async search(): Promise<void> {
    stopTimer()
    const search = ++lastSearch
    const text = this.text.trim()
    this.isSearching = isLongEnough(text)
    if (!this.isSearching) {
      this.result = undefined
      return
    }
    const [menu, found] = await Promise.all([findInMenu(text), findOnServer(text)])
    if (search !== lastSearch) return
    this.isSearching = false
    const result = resultBlocks(menu, found ?? [])
    this.result = found || result.length ? result : undefined
  },

  reset(): void {
    this.text = ''
    void this.search()
  },
})
