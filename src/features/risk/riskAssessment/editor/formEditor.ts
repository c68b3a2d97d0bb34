import { computed, type ComputedRef, inject, type InjectionKey, provide, shallowReactive, watch } from 'vue'
import { latest } from '@/core/latest'
import { attempt, page, useRead } from '@/framework/recordScreen'
import { usePause } from '@/ui/dialogs/pause'
import { alertClasses } from '../../scoring/bands'
import { isScoringMethod } from '../../scoring/riskScoring'
import { type Legend, readLegends } from '../../scoring/scales'
import {
  cancelEditing,
  checkEditing,
  endEditing,
  isChanged,
  partsOf,
  startEditing,
  takeTyped,
  type Typed,
  unsentFileOf,
} from '../tree/editing'
import { addNewElement, ancestorsOf, isRiskRow, type TreeElement } from '../tree/elements'
import { rowModelOf } from '../tree/formHolder'
import { type RowScore, scoreOf } from '../tree/riskValues'
import { changesLinks, removeElement, submitEditing } from '../tree/rowActions'
import { addMissingScoreFields } from '../tree/rowFields'
import type { OpenForm } from '../tree/rowReferences'

/** Something that is sent for an element. */
type Action = (open: OpenForm, element: TreeElement) => Promise<unknown>

/** What the parts of the tree editor share. One element is open at a time. */
export interface FormEditor extends OpenForm {
  readonly canEdit: boolean
  /** What the steps of the method's scales mean. */
  readonly legends?: Legend[]
  opened?: TreeElement
  /** The steps of a score are shown with what they mean. */
  showsMeanings: boolean
  /** While rows are searched or filtered: the keys of those found, and of their headers. */
  matches?: ReadonlySet<number>
  /** Set by the open element: false, after showing why, while an input holds a text that is no value. */
  isReadable?(isLeaving?: boolean): Promise<boolean>
  scoreOf(row: TreeElement): RowScore | undefined
  /** False when it failed. The same action, pressed again while it runs, isn't started anew. */
  run(element: TreeElement, action: Action): Promise<boolean>
  /** Something is being sent for the element, or for one of its items. */
  isBusy(element: TreeElement): boolean
  open(element: TreeElement): Promise<boolean>
  submit(): Promise<boolean>
  cancel(): void
  /**
   * Closes the open element, so that the next one can open. What was changed is stored meanwhile, and stays in the form
   * as unsaved if that fails. False when the element can't be left like this, and stays open.
   */
  leave(): Promise<boolean>
  add(parent: TreeElement, asHeader?: boolean): Promise<void>
  remove(element: TreeElement): Promise<boolean>
}

const editorKey: InjectionKey<FormEditor> = Symbol('form editor')
export const useFormEditor = (): FormEditor => inject(editorKey)!

/** Higher for a graver score; -1 without one. */
export const gravityOf = (score?: RowScore): number => (score?.style ? alertClasses.indexOf(score.style) : -1)

export function reveal(element: TreeElement): void {
  for (const ancestor of ancestorsOf(element)) ancestor.expanded = true
}

export function provideFormEditor(source: OpenForm): FormEditor {
  const canEdit = computed(
    () => source.form.context.editable && !!page.user?.hasPermission('RISKASSESSMENT_MODIFY_CREATEDBY_SELF'),
  )
  const legends = useRead(() => {
    const { method } = source.form.context
    return canEdit.value && isScoringMethod(method) && method
  }, readLegends)
  /** The line, the index and the totals all ask; a changed row is worked out once. */
  const scores = new WeakMap<TreeElement, ComputedRef<RowScore | undefined>>()

  const running = shallowReactive(
    new Set<{ element: TreeElement; action: Action; typed: Typed; end: Promise<boolean> }>(),
  )
  const runningFor = (element: TreeElement) =>
    [...running].filter((one) => partsOf(element).includes(one.element))
  const atPause = usePause()

  async function perform(element: TreeElement, action: Action): Promise<boolean> {
    let isDone = false
    await attempt(async () => (isDone = (await action(source, element)) !== false))
    // An action may end the editing, as completing a row does.
    if (canEdit.value && editor.opened && !editor.opened.editing && !editor.opened.disabled) close()
    return isDone
  }

  function close(): void {
    if (editor.opened?.kind !== 'header' && editor.opened) editor.opened.expanded = false
    editor.opened = undefined
  }

  /** A new row without any text may be getting a photo. It goes if it gets none. */
  async function closeUntilFilled(row: TreeElement): Promise<void> {
    endEditing(row)
    row.isNew = true
    close()
    while (editor.isBusy(row)) await Promise.all(runningFor(row).map(({ end }) => end))
    if (row.isNew && !row.editing && !unsentFileOf(row)) cancelEditing(row)
  }

  function show(element: TreeElement): void {
    reveal(element)
    if (element.kind !== 'header') element.expanded = true
    if (canEdit.value && !element.disabled) {
      addMissingScoreFields(source.form, element)
      startEditing(element)
    }
    editor.opened = element
  }

  /** Of what is pressed while the open element is being saved, only the last opens. */
  const leaveForNext = latest(() => editor.leave())

  const editor: FormEditor = shallowReactive<FormEditor>({
    get form() {
      return source.form
    },
    get host() {
      return source.host
    },
    get canEdit() {
      return canEdit.value
    },
    get legends() {
      return legends.data
    },
    showsMeanings: false,

    scoreOf(row) {
      const score =
        scores.get(row) ??
        computed(() => (isRiskRow(row) ? scoreOf(row, source.form.context.method) : undefined))
      scores.set(row, score)
      return score.value
    },

    run(element, action) {
      const same = [...running].findLast((other) => other.element === element && other.action === action)
      // A submission isn't the same once more is typed.
      if (same?.typed.isAll()) return same.end
      const typed = takeTyped(action === submitEditing ? element : undefined)
      const one = { element, action, typed, end: perform(element, action) }
      running.add(one)
      return one.end.finally(() => running.delete(one))
    },
    isBusy: (element) => runningFor(element).length > 0,

    async open(element) {
      if (editor.opened === element) return true
      if (!(await leaveForNext())) return false
      show(element)
      return true
    },

    async submit() {
      const { opened } = editor
      if (!opened || (await editor.isReadable?.()) === false || editor.opened !== opened) return false
      return editor.run(opened, submitEditing)
    },

    cancel() {
      if (editor.opened?.editing) cancelEditing(editor.opened)
      close()
    },

    async leave() {
      if ((await editor.isReadable?.(true)) === false) return false
      const { host } = source
      const hasToSave = editor.opened && editor.opened.kind !== 'header' && isChanged(editor.opened)
      if (!host.formId && hasToSave && !(await host.checkFields())) return false
      const { opened } = editor
      if (!opened || opened.isLeaving || !isChanged(opened)) {
        if (opened?.isNew && (editor.isBusy(opened) || unsentFileOf(opened))) void closeUntilFilled(opened)
        else editor.cancel()
        return true
      }
      if (opened.kind === 'header' || !checkEditing(opened) || changesLinks(opened)) return editor.submit()
      endEditing(opened)
      close()
      void editor.run(opened, () => host.save(undefined, atPause()))
      return true
    },

    async add(parent, asHeader) {
      if (!canEdit.value || !(await leaveForNext())) return
      const { form } = source
      const added = addNewElement(parent, {
        rowModel: rowModelOf(form),
        asHeader,
        method: form.context.method,
      })
      if (!added) return
      added.isNew = true
      if (editor.matches)
        editor.matches = new Set([...editor.matches, ...[added, ...ancestorsOf(added)].map(({ key }) => key)])
      show(added)
    },

    async remove(element) {
      if (editor.opened !== element && !(await editor.leave())) return false
      const isRemoved = await editor.run(element, removeElement)
      if (isRemoved && editor.opened === element) editor.cancel()
      return isRemoved
    },
  })

  watch(() => source.form.selectedElement, editor.cancel)
  watch(canEdit, editor.cancel)
  provide(editorKey, editor)
  return editor
}
