import { nextTick, type Ref } from 'vue'
import { confirm, t } from '@/framework/recordScreen'
import { isChanged } from '../tree/editing'
import { descendantsOf, type TreeElement } from '../tree/elements'
import type { FormEditor } from './formEditor'

export const lineSelector = ({ key }: TreeElement): string => `[data-line='${key}']`

/** The keyboard in the tree: from line to line, and from one open row to the next. */
export function useTreeKeys(editor: FormEditor, root: TreeElement, area: Readonly<Ref<HTMLElement | null>>) {
  const lines = () => [...(area.value?.querySelectorAll<HTMLElement>('[data-line]') ?? [])]
  const elementOf = (line?: HTMLElement) =>
    descendantsOf(root).find(({ key }) => String(key) === line?.dataset.line)

  /** Some inputs take what was typed only when they are left. The focus comes back if the row stays open. */
  async function afterLeavingField(action: () => Promise<void>): Promise<void> {
    const [field, { opened }] = [document.activeElement as HTMLElement | null, editor]
    const line = opened && area.value?.querySelector<HTMLElement>(lineSelector(opened))
    line?.focus({ preventScroll: true })
    await nextTick()
    await action()
    if (editor.opened === opened && document.activeElement === line) field?.focus()
  }

  /** A row gets a sibling, a header a child. */
  async function addAt(element?: TreeElement): Promise<void> {
    const parent = element?.kind === 'header' ? element : element?.parent
    await editor.add(parent ?? root)
  }

  async function openNeighbour(current: TreeElement, step: number): Promise<void> {
    const rows = lines().filter((line) => line.matches('.form-row__line'))
    const place = rows.findIndex((line) => line.matches(lineSelector(current)))
    const next = elementOf(rows[place + step])
    await (next ? editor.open(next) : editor.leave())
  }

  /** Escape also closes lists and dialogs, so it is easily pressed once too often. */
  async function discard(opened: TreeElement): Promise<void> {
    const isMeant =
      opened.kind === 'header' ||
      !isChanged(opened) ||
      (await confirm({
        message: t('FORM_TREE.DISCARD_QUESTION'),
        confirmLabel: t('FORM_TREE.DISCARD'),
        cancelLabel: t('FORM_TREE.GO_ON'),
        destructive: true,
      }))
    if (isMeant) editor.cancel()
  }

  function actionOnLine(key: string, line: HTMLElement): (() => unknown) | undefined {
    const all = lines()
    const place = all.indexOf(line)
    const target = { ArrowDown: all[place + 1], ArrowUp: all[place - 1], Home: all[0], End: all.at(-1) }[key]
    if (target) return () => target.focus()
    const element = elementOf(line)
    if (!element) return undefined
    if (key === 'ArrowLeft' || key === 'ArrowRight') {
      if (element.kind === 'header') return () => (element.expanded = key === 'ArrowRight')
      const header = all.find((other) => other.matches(lineSelector(element.parent!)))
      return key === 'ArrowLeft' ? () => header?.focus() : undefined
    }
    if (key !== 'Delete' || !editor.canEdit || element.disabled || element.kind === 'static') return undefined
    return async () => {
      const isRemoved = await editor.remove(element)
      await nextTick()
      if (isRemoved) (lines()[place] ?? lines().at(-1))?.focus()
    }
  }

  let hadOpenList = false
  function actionOf(event: KeyboardEvent): (() => unknown) | undefined {
    const { key, code, altKey, ctrlKey, metaKey, shiftKey } = event
    const target = event.target as HTMLElement
    const line = target.matches('[data-line]') ? target : undefined
    const { opened } = editor
    if (ctrlKey || metaKey || shiftKey) return undefined
    if (altKey && code === 'KeyN')
      return () => afterLeavingField(() => addAt(line ? elementOf(line) : opened))
    if (altKey && opened && (key === 'ArrowDown' || key === 'ArrowUp'))
      return () => afterLeavingField(() => openNeighbour(opened, key === 'ArrowDown' ? 1 : -1))
    // A list of choices that is open, or a name that is typed there, takes the first Escape.
    if (key === 'Escape') {
      const isForField = event.defaultPrevented || hadOpenList
      return !opened || isForField || editor.isBusy(opened) ? undefined : () => discard(opened)
    }
    return line && !altKey ? actionOnLine(key, line) : undefined
  }

  return (event: KeyboardEvent): void => {
    // Escape comes once the field has seen it, and may have closed its list; all other keys come before.
    const isEscape = event.key === 'Escape'
    const isOnItsWay = event.eventPhase === Event.CAPTURING_PHASE
    const target = event.target as Element
    if (isOnItsWay) hadOpenList = !target.matches('[data-line]') && !!target.closest('[aria-expanded=true]')
    if (isEscape === isOnItsWay) return
    const action = actionOf(event)
    if (!action) return
    event.preventDefault()
    event.stopPropagation()
    void action()
  }
}
