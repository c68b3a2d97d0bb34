import type { RecordAddress } from '@/catalog'
import { ifRefused } from '@/core/records/requests'
import { dateWithTime } from '@/framework/formats'
import { isSaved, type KeptEdit } from '@/framework/records/lifeCycle/keptEdit'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { entityService, myalert } from '@/framework/recordScreen'
import { drafts, useDraft } from '@/offline/drafts'
import { ask } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { HealthPart } from './health'
import type { HealthRecord } from './healthRecord'

/** The record itself, or what belongs to it. */
export interface KeptPart<Kind extends HealthRecord = HealthRecord> {
  part?: HealthPart
  address: RecordAddress
  edits: KeptEdit<Kind>[]
  /** Storing it changes more than the edits say. */
  isUnsent?: boolean
}

/** The unsaved form of one employee: the record under the prefix alone, its parts with names behind it. */
export interface HealthDraft {
  /** What was kept of a part; nothing unless the user chose to go on with the draft. */
  read<Kind extends HealthRecord>(name: string): Promise<KeptEdit<Kind>[]>
  readValue<Value>(name: string): Promise<Value | undefined>
  /** Keeps a part with the record; `value` gives null once there is none, and nothing while that isn't known. */
  keep(name: string, value: () => KeptPart | object | null | false | undefined): void
  /** `makeAgain` makes the edit in what the server has by now, and returns true when it replaces what others have changed. */
  layOver<Kind extends HealthRecord>(edit: KeptEdit<Kind>, makeAgain: (edit: KeptEdit<Kind>) => boolean): void
  remove(): void
}

export interface DraftSettings {
  /** As in "<employee id>-mandatory-". */
  prefix: string
  isContinued?: boolean
}

const removeDraft = (prefix: string) => drafts.remove(...drafts.keys(prefix))

/** What the user goes on with at another page, where nobody asks again. */
let taken = ''

/** The draft belongs to another page than the one that has offered it, which opens now. */
export function takeAlong(prefix: string): void {
  taken = prefix
}

/** True once, at the page that the draft was taken to. */
function isTakenAlong(prefix: string): boolean {
  const isTaken = taken === prefix
  taken = ''
  return isTaken
}

/** Of a new one that was kept just before it was sent the server has, if any, what was kept. */
const withSent = <Kind extends HealthRecord>(edit: KeptEdit<Kind>): KeptEdit<Kind> =>
  edit.isNew && !edit.sent?.length ? { ...edit, sent: [edit.edited] } : edit

/** Drafts of earlier releases have the records alone. */
function editsIn<Kind extends HealthRecord>(value: KeptPart<Kind> | object | undefined): KeptEdit<Kind>[] {
  if (value && 'edits' in value) return value.edits.map(withSent)
  const records = [value ?? []].flat() as Kind[]
  return records.map((edited) => ({ before: {} as Kind, edited, isNew: true }))
}

const idsOf = ({ edited, sent = [] }: KeptEdit<HealthRecord>) =>
  [edited, ...sent].flatMap(({ _id }) => _id ?? [])

/** One that was deleted since it was stored is no longer wanted. */
async function isWhole(part: KeptPart): Promise<boolean> {
  const { address, isUnsent } = part
  if (isUnsent) return false
  const edits = editsIn(part)
  const ids = edits.flatMap(idsOf)
  const found = ids.length
    ? await entityService.queryList<HealthRecord>(address, { ids }).catch(ifRefused([]))
    : []
  return edits.every((edit) => {
    const newest = found.find(({ _id }) => idsOf(edit).includes(_id!))
    return newest ? isSaved(newest, edit) : !edit.isNew
  })
}

/** Names of the parts that the server doesn't have as they were entered. */
async function findUnsaved(prefix: string): Promise<string[]> {
  const kept = drafts.keys(prefix).filter((key) => key !== prefix)
  const parts = await Promise.all(kept.map((key) => drafts.read<KeptPart>(key)))
  const unsaved = parts.map(async (part) =>
    part?.part && !(await isWhole(part)) ? t(`HEALTH_RECORD.PARTS.${part.part}`) : [],
  )
  return (await Promise.all(unsaved)).flat()
}

interface Offer<Kind> {
  /** Key of what such a record is called. */
  nameOf(draft: Kind): string
  /** The phone may have closed the page while the record was being stored. */
  findStored(draft: Kind): Promise<Kind | undefined>
  /** On the page of a stored record: the draft of any other waits for the next new one. */
  isStored?: boolean
}

/** What the user goes on with: a new record, or what is missing of a stored one. */
export interface Continued<Kind> {
  draft: Kind
  stored?: Kind
}

/** Offers a record that was not saved, or not all of it; removes its draft unless the user goes on with it. */
export async function offerDraft<Kind extends HealthRecord>(
  prefix: string,
  { nameOf, findStored, isStored }: Offer<Kind>,
): Promise<Continued<Kind> | undefined> {
  const isTaken = isTakenAlong(prefix)
  const [kept] = editsIn(await drafts.read<KeptPart<Kind>>(prefix))
  if (!kept) return undefined
  const draft = kept.edited
  if (isTaken) return { draft }
  const stored = await findStored(draft)
  // The form that it belongs to may still be open beside this page.
  if (isStored && !(stored && (await drafts.leftBehind(prefix)).includes(prefix))) return undefined
  const name = t(nameOf(draft))
  const unsaved = stored ? [...(isSaved(stored, kept) ? [] : [name]), ...(await findUnsaved(prefix))] : []
  // All of it is there, or was deleted since.
  if (stored ? !unsaved.length : !kept.isNew) {
    removeDraft(prefix)
    return undefined
  }
  const discard = isStored ? 'DO_NOT_SAVE_PREVIOUS_DATA' : 'DELETE_PREVIOUS_DATA_AND_CONTINUE'
  const text = `BOOTBOX.ALERTS.${stored ? 'HALF_SAVED' : 'UNSAVED'}_EXAMINATION`
  const goesOn = await ask({
    title: `${t(`${text}_WARNING`)}: ${name}`,
    message: t(`${text}_MESSAGE`, {
      creationDate: dateWithTime(draft.creationDate),
      parts: unsaved.join(', '),
    }),
    buttons: [
      { label: t(`BOOTBOX.ACTIONS.${discard}`), value: false, style: 'danger' },
      { label: t('BOOTBOX.ACTIONS.CONTINUE_PREVIOUS_DATA'), value: true, style: 'success' },
    ],
    dismissible: false,
  })
  // A request may have been on its way still.
  if (goesOn) return { draft, stored: stored ?? (kept.sent && (await findStored(draft))) }
  // Undefined: the page was left before an answer.
  if (goesOn === false) removeDraft(prefix)
  return undefined
}

export function useHealthDraft({ prefix, isContinued }: DraftSettings, isOpen: () => boolean): HealthDraft {
  const parts = new Map<string, () => unknown>()
  const kept = new Set<string>()
  useDraft(() => {
    if (!isOpen() || !hasUnsavedWork()) return false
    // A part that was taken out again leaves no draft behind; one that is still being read keeps its own.
    const now = [...parts].map(([name, value]) => [name, value()] as const)
    for (const [name, value] of now) if (value || value === null) kept.add(name)
    return Object.fromEntries(
      now.filter(([name]) => kept.has(name)).map(([name, value]) => [prefix + name, value || undefined]),
    )
  })
  const readValue = async <Value>(name: string) =>
    isContinued ? drafts.read<Value>(prefix + name) : undefined
  return {
    readValue,
    read: async <Kind extends HealthRecord>(name: string) => editsIn(await readValue<KeptPart<Kind>>(name)),
    keep: (name, value) => void parts.set(name, value),
    layOver(edit, makeAgain) {
      if (makeAgain(edit)) myalert('pop-warning', t('RECORD.CHANGED_SINCE_DRAFT'))
    },
    remove: () => removeDraft(prefix),
  }
}
