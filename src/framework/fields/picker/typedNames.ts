import { nextTick, type Ref, ref } from 'vue'

interface Typing<Item> {
  /** What is in the field. Missing while nothing is typed. */
  text: Ref<string | undefined>
  /** The next name may be typed before the last one is found. */
  isForSeveral(): boolean
  /** The entry that a name stands for, if it is only one. */
  find(name: string): Promise<Item | undefined>
  /** The rest of the text stays in the field. */
  choose(item: Item, rest: string): void
}

/** Chooses what is typed as soon as it is known what that stands for. */
export function useTypedNames<Item>({ text, isForSeveral, find, choose }: Typing<Item>) {
  /** The text was left, and stands for no entry. */
  const isRefused = ref(false)
  /** What Enter was pressed on, and is still looked for. */
  const lookedFor = new Map<string, Promise<void>>()

  async function look(name: string): Promise<void> {
    await [...lookedFor.values()].at(-1)
    const item = await find(name)
    lookedFor.delete(name)
    const typed = text.value ?? ''
    if (!item || !(isForSeveral() ? typed.includes(name) : typed === name)) return
    choose(item, typed.replace(name, ''))
    // The next one is added to what the page has then.
    await nextTick()
  }

  /** Takes the name that was typed last. */
  async function enter(): Promise<void> {
    const names = [...lookedFor.keys()]
    const name = names.reduce((typed, earlier) => typed.replace(earlier, ''), text.value ?? '')
    if (name.trim()) lookedFor.set(name, look(name))
    await Promise.all(lookedFor.values())
  }

  /** Takes all that is typed, or refuses it; what is typed on meanwhile too, unless somebody is back in the field. */
  async function settle(isBack = () => false): Promise<void> {
    let typed: string | undefined
    do {
      typed = text.value
      await enter()
    } while (text.value !== undefined && text.value !== typed && !isBack())
    isRefused.value = text.value === typed && typed !== undefined
  }

  return { isRefused, enter, settle }
}
