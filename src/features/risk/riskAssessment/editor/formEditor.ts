import { computed, type ComputedRef, inject, type InjectionKey, provide, shallowReactive, watch } from 'vue'
import { attempt, page, useRead } from '@/framework/recordScreen'
import { alertClasses } from '../../scoring/bands'
import { isScoringMethod } from '../../scoring/riskScoring'
import { type Legend, readLegends } from '../../scoring/scales'
import { cancelEditing, isChanged, startEditing } from '../tree/editing'
import { addNewElement, ancestorsOf, isRiskRow, type TreeElement } from '../tree/elements'
import { rowModelOf } from '../tree/formHolder'
import { type RowScore, scoreOf } from '../tree/riskValues'
import { removeElement, submitEditing } from '../tree/rowActions'
import { addMissingScoreFields } from '../tree/rowFields'
import type { OpenForm } from '../tree/rowReferences'

/** What the parts of the tree editor share. One element is open at a time. */
export interface FormEditor extends OpenForm {
  readonly canEdit: boolean
  /** What the steps of the method's scales mean. */
  readonly legends?: Legend[]
  opened?: TreeElement
  isBusy: boolean
  /** The steps of a score are shown with what they mean. */
  showsMeanings: boolean
  /** While rows are searched or filtered: the keys of those found, and of their headers. */
  matches?: ReadonlySet<number>
  /** Set by the open element: false, after showing why, while an input holds a text that is no value. */
  isReadable?(isLeaving?: boolean): Promise<boolean>
  scoreOf(row: TreeElement): RowScore | undefined
  /** Runs one action at a time; false when it failed, or another was running. */
  run(action: () => Promise<unknown>): Promise<boolean>
  open(element: TreeElement): Promise<boolean>
  submit(): Promise<boolean>
  cancel(): void
  /** Closes the open element, with a save when it was changed. False when it stays open. */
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

  function close(): void {
    if (editor.opened?.kind !== 'header' && editor.opened) editor.opened.expanded = false
    editor.opened = undefined
  }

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
    isBusy: false,
    showsMeanings: false,

    scoreOf(row) {
      const score =
        scores.get(row) ??
        computed(() => (isRiskRow(row) ? scoreOf(row, source.form.context.method) : undefined))
      scores.set(row, score)
      return score.value
    },

    async run(action) {
      if (editor.isBusy) return false
      let isDone = false
      editor.isBusy = true
      await attempt(async () => (isDone = (await action()) !== false))
      editor.isBusy = false
      // An action may end the editing, as completing a row does.
      if (canEdit.value && editor.opened && !editor.opened.editing && !editor.opened.disabled) close()
      return isDone
    },

    async open(element) {
      if (editor.opened === element) return true
      if (editor.opened && !(await editor.leave())) return false
      reveal(element)
      if (element.kind !== 'header') element.expanded = true
      if (canEdit.value && !element.disabled) {
        addMissingScoreFields(source.form, element)
        startEditing(element)
      }
      editor.opened = element
      return true
    },

    async submit() {
      const { opened } = editor
      if (!opened || (await editor.isReadable?.()) === false) return false
      return editor.run(() => submitEditing(source, opened))
    },

    cancel() {
      if (editor.opened?.editing) cancelEditing(editor.opened)
      close()
    },

    async leave() {
      if (editor.isBusy) return false
      const isReadable = await editor.isReadable?.(true)
      if (editor.opened && isChanged(editor.opened)) return editor.submit()
      if (isReadable === false) return false
      editor.cancel()
      return true
    },

    async add(parent, asHeader) {
      if (!canEdit.value || !(await editor.leave())) return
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
      await editor.open(added)
    },

    async remove(element) {
      if (editor.opened !== element && !(await editor.leave())) return false
      const isRemoved = await editor.run(() => removeElement(source, element))
      if (isRemoved) editor.cancel()
      return isRemoved
    },
  })

  watch(() => source.form.selectedElement, editor.cancel)
  watch(canEdit, editor.cancel)
  provide(editorKey, editor)
  return editor
}
