import { nextTick, ref } from 'vue'
import { finderFor, type PickerItem } from './pickerItems'

interface Typing<Entry> {
  /** The next name may be typed before the last one is found. */
  isForSeveral(): boolean
  /** The entry that a name stands for, if it is only one. */
  find(name: string): Promise<PickerItem<Entry> | undefined>
  /** The same for the text; null while it takes a while. */
  findNow(): PickerItem<Entry> | undefined | null
  choose(item: PickerItem<Entry>): void
}

interface EnteredName {
  key: string
  name: string
  /** Begins with what was entered before and stands for nothing: Enter may have come in the middle of a name. */
  title: string
}

/** Chooses what is typed as soon as it is known what that stands for. */
export function useTypedNames<Entry>({ isForSeveral, find, findNow, choose }: Typing<Entry>) {
  /** What is being typed. */
  const text = ref('')
  /** They have left the text, and are still looked for. What stands for nothing comes back. */
  const entered = ref<EnteredName[]>([])
  /** The text was left, and stands for no entry. */
  const isRefused = ref(false)

  let last: { name: string; item: PickerItem<Entry> } | undefined
  function take(name: string, item: PickerItem<Entry>): void {
    last = { name, item }
    choose(item)
  }
  /** The beginning of a name may have been enough, and the rest was typed all the same. */
  const findContinued = (name: string) =>
    last && finderFor(last.name + name)(last.item) ? last.item : undefined

  async function look(): Promise<void> {
    while (entered.value.length) {
      const first = entered.value[0]!
      const { name, title } = first
      const whole = await find(title)
      const item = whole ?? (name === title ? undefined : await find(name)) ?? findContinued(name)
      // It may have been taken away or replaced.
      if (entered.value[0] !== first) continue
      entered.value = entered.value.slice(1)
      const left = whole ? '' : item ? title.slice(0, -name.length) : title
      const [next] = entered.value
      if (next) next.title = left + next.name
      else if (isForSeveral() || !text.value) text.value = left + text.value
      if (item) take(whole ? title : name, item)
      // The next one is added to what the page has then.
      await nextTick()
    }
  }

  let looking = Promise.resolve()
  let count = 0
  /** Takes the name that was typed last. */
  function enter(): Promise<void> {
    const name = text.value
    if (!name.trim()) return looking
    const before = isForSeveral() ? entered.value : []
    const found = before.length ? null : findNow()
    if (found === null) {
      text.value = ''
      entered.value = [...before, { key: `typed ${++count}`, name, title: name }]
      return (looking = looking.then(look, look))
    }
    const item = found ?? findContinued(name)
    if (item) {
      text.value = ''
      take(name, item)
    }
    return looking
  }

  /** Takes all that is typed, or refuses it; what is typed on meanwhile too, unless somebody is back in the field. */
  async function settle(isBack = () => false): Promise<void> {
    let typed: string
    do {
      typed = text.value
      await enter()
    } while (text.value && text.value !== typed && !isBack())
    isRefused.value = !!typed && text.value === typed
    // What is typed from now on begins anew.
    last = undefined
  }

  return { text, entered, isRefused, enter, settle }
}
