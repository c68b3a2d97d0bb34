/*
 * Keeps one opened blueprint in step with its canvas and with the server. Once the engine has read
 * the drawing, its exported content becomes the baseline in `stored`, against which unsaved work
 * is measured. The user edits `record`, while `known` holds the state last agreed with the server
 * and is what a save compares with. A save moves all three forward from the answer and then files
 * a picture. Saving and deleting go through the same `oneAtATime`, printing does not.
 */
import { reactive, ref, type ShallowRef, watch } from 'vue'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { post } from '@/core/records/requests'
import { creationOf } from '@/framework/records/lifeCycle/creation'
import { oneAtATime } from '@/framework/records/lifeCycle/oneAtATime'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { storeChanges } from '@/framework/records/lifeCycle/newest'
import { useStoredPage } from '@/framework/records/useStoredPage'
import { useNavigation } from '@/framework/router/router'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import type { DrawingCanvasWrapper } from '../drawing/DrawingCanvasWrapper'
import { printCanvas } from '../drawing/imageExports'
import { lacksSymbol } from '../drawing/storedObjects'
import type { Blueprint } from './blueprint'
import { contentOf } from './drawingContent'
import { mayStore } from './mayStore'
import { printPicture } from './printDrawing'

/** Emergency plans offer these pictures as documents. */
const snapshots = { _id: 'RC13', name: 'Kroki Çizimi', _class: '.ResourceCategory' }

/**
 * Files the printed picture as a resource that belongs to both the company and the blueprint.
 * `picture` is a data URL and what follows its first comma is sent: 'data:image/jpeg;base64,AAAA'
 * becomes 'AAAA'. The blueprint needs its `_id` by now, as the title and the reference are made
 * from it.
 */
async function storeSnapshot(picture: string, blueprint: Blueprint): Promise<void> {
  const { name, _id, companyRef, ownerId } = blueprint
  const title = `${name}_print_${_id}`
  const data = {
    binaryData: { fileName: `${title}.jpg`, mimeType: 'image/jpeg', extension: 'jpg' },
    resource: {
      ownerEntityRefs: [companyRef, createReference(blueprint)],
      companyRef,
      ownerId,
      name: t('BLUEPRINT.PRINT_NAME', { name: title }),
      resourceCategoryRef: snapshots,
    },
    base64EncodedString: picture.slice(picture.indexOf(',') + 1),
  }
  // The floor plan itself is stored: nobody has to know of this one.
  await post('resource/binary-resource/base-64', { data, showError: false }).catch(() => {})
}

/** The record behind a drawing: saving, printing and deleting it, and whether anything is unsaved. */
export function useBlueprint(
  opened: Blueprint,
  wrapper: Readonly<ShallowRef<DrawingCanvasWrapper | undefined>>,
) {
  // The copy is one level deep: setting a field here leaves `opened` alone, but nested objects are
  // still shared with it.
  const record = reactive({ ...opened })
  /** Nothing is saved over a drawing that was not read. */
  const drawing = ref<'loading' | 'ready' | 'failed'>('loading')
  // The empty content is a placeholder until the engine has read the drawing; the check for
  // unsaved work doesn't look at it before `drawing` is 'ready'.
  const stored = { name: opened.name, content: '' }
  /** As the server has given it. */
  let known = { ...opened }

  const textOf = (engine = wrapper.value) => engine?.exportToJSON()
  watch(wrapper, async (engine) => {
    drawing.value = 'loading'
    const isRead = await engine?.ready
    // The canvas may have been replaced or removed during the wait. Going on would take the
    // baseline from one engine and the readiness from another.
    if (!engine || engine !== wrapper.value) return
    // The baseline is the engine's own export and not `opened.json`, so that both sides of later
    // comparisons have gone through the same export.
    stored.content = contentOf(textOf())
    drawing.value = isRead ? 'ready' : 'failed'
  })

  const { isLeft, go, reload } = useNavigation()
  const showAsStored = useStoredPage()
  const { busy, exclusive } = oneAtATime()
  const creation = creationOf<Blueprint>('blueprint')
  useUnsavedWork(
    () =>
      drawing.value === 'ready' &&
      mayStore(record) &&
      (record.name !== stored.name || contentOf(textOf()) !== stored.content),
    { isSaving: () => busy.value },
  )

  // Sends the record with the current drawing, then takes over the answer. If the request fails,
  // the error passes to the caller before `known`, `stored` or `record` change, so the work still
  // counts as unsaved.
  async function save(): Promise<void> {
    const json = drawing.value === 'ready' ? textOf() : undefined
    if (!json) return myalert('pop-error', t('ACTIONS.SAVE_ERROR'))
    const engine = wrapper.value!
    const picture = engine.shapes.some(lacksSymbol) ? undefined : printCanvas(engine, 0.3, 0.8)
    // A copy of the moment: `record` may be edited during the request, and the name is compared
    // with this one afterwards.
    const sent: Blueprint = { ...record, json }
    // The text of a drawing that nobody has touched may differ in what doesn't count.
    const before = contentOf(json) === stored.content ? { ...known, json } : known
    // Has to be worked out before `known` is overwritten. It holds the two contents that are no
    // surprise in the answer: the one just sent and the one known before.
    const own = [json, known.json].map(contentOf)
    const answer = record._id ? await storeChanges('blueprint', before, sent) : await creation.create(sent)
    known = { ...sent, ...answer }
    // The content comes from the `json` that was sent, not from the canvas as it is now, so lines
    // drawn during the request remain unsaved.
    Object.assign(stored, { name: answer.name, content: contentOf(json) })
    // What was typed while the answer was on its way stays.
    const name = record.name === sent.name ? answer.name : record.name
    // Read before the answer is merged in, which gives a new record its `_id`.
    const isFirst = !record._id
    Object.assign(record, answer, { name })
    showAsStored('blueprint', { blueprintId: record._id }, record.name)
    // Somebody else has drawn on it meanwhile, and nothing was drawn here.
    if (!isLeft() && !isFirst && answer.json && !own.includes(contentOf(answer.json)))
      return void (await reload())
    // Not awaited, so the save is over without waiting for the upload. The copy keeps later
    // changes to `answer` out of it.
    if (picture) void storeSnapshot(picture, { ...answer })
    else myalert('pop-warning', t('BLUEPRINT.NO_PICTURE'))
  }

  // Prints what is on the canvas, saved or not, under the name currently typed in.
  async function print(): Promise<void> {
    const engine = wrapper.value
    if (!engine?.canvas || drawing.value !== 'ready')
      return myalert('pop-error', t('BLUEPRINT.PRINT_ALERTS.NOT_READY'))
    const picture = printCanvas(engine)
    if (!picture) return myalert('pop-error', t('BLUEPRINT.PRINT_ALERTS.NO_DATA'))
    try {
      // The `await` keeps a rejected print inside this `try`; without it the user would get no
      // message.
      await printPicture(picture, record.name || t('BLUEPRINT.NAME'))
    } catch (failure) {
      console.error(failure)
      myalert('pop-error', t('BLUEPRINT.PRINT_ALERTS.FAILED'))
    }
  }

  async function remove(): Promise<void> {
    const result = await entityService.deleteEntity('blueprint', record)
    // Without a confirmed removal the user stays on the page with the record as it was.
    if (!result || !result.removed) return
    const companyId = record.companyRef?._id
    await go('company.list.blueprints', { companyId }, { unasked: true, replace: true })
  }

  // Being reactive, the result unwraps its refs: callers read `drawing` and `busy` without
  // `.value`, but lose the updates if they destructure them.
  return reactive({
    record,
    drawing,
    busy,
    marshallAll: exclusive(save),
    deleteBlueprint: exclusive(remove),
    printAll: print,
  })
}
