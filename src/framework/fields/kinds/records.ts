/*
 * Defines the field kinds that choose records, references or plain texts, either from a list the
 * page supplies or through a search by name. Three builders carry the shared behaviour: `fromList`
 * keeps the chosen entry itself, `chooser` fills a two-list chooser, and `byName` prepares a
 * search. Other kinds store just a text or an id, and an id has to be looked up in the list again
 * before it can be shown. Clickable variants reuse a builder's input and replace only `show`, so
 * that the value is rendered as links.
 */
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { rendererService } from '../../renderers/rendererService'
import { classToDisplayName } from '../../formats'
import type { Definitions, FieldType, KindDefinition } from '../fieldKinds'
import { type LabelFilter, labelOf } from '../inputs/choices'
import { detailsOf } from '../picker/apart'
import { type Entry, entryIn, type EntrySettings, idOf, type NamedEntry, titleOf } from '../picker/entries'
import ListInput from '../picker/ListInput.vue'
import { joinDetails } from '../picker/pickerItems'

interface ListSettings extends EntrySettings {
  /**
   * Undefined means that the list is still awaited; null and an empty list both mean that there is
   * nothing to offer.
   */
  selectFromList?: readonly Entry[] | null
  /** Reads a reference list in its place, also to show what was chosen in the reader's language. */
  load?: () => Promise<readonly Entry[]>
  /** Typed letters before anything is offered. */
  minLength?: number
  /** The state that makes a new entry, or the type of its form; offered once a feature registered the form. */
  hrefPath?: string
}

interface ChooserSettings {
  referenceList?: readonly NamedEntry[] | null
  list1Name?: string
  list2Name?: string
  /**
   * Takes precedence over `itemName` when both are given.
   */
  filterName?: LabelFilter
  /** What is shown in place of the name: a property, or what a function makes of the entry. */
  itemName?: string | ((entry: NamedEntry) => string)
  displayUniqueName?: boolean
  displayInternalUniqueName?: boolean
  /** The property that tells the entries apart. */
  idField?: string
  /** Orders to choose from. */
  sort?: readonly { name: string; sortFunction(one: NamedEntry, other: NamedEntry): number }[]
  /** For long lists: buttons take all entries in sight to the other side. */
  movesAll?: boolean
  onValueSelect?: (item: NamedEntry) => void
  onValueDeselect?: (item: NamedEntry) => void
}

interface NameSettings {
  /** The edited record. */
  entity?: TulanRecord
  /** Full class names, aliases with a leading dot, or type codes such as "EMPLOYEE". */
  includeClassesToSearchEntityLike?: readonly string[]
  /** False leaves out records of the edited one's own class. */
  includeCurrentClassToSearchEntityLike?: boolean
  /** Only their records are found. */
  companies?: readonly { _id?: string }[]
  /** After each search, with what was found. */
  onSearched?: (found: EntityReference[]) => void
}

type PlainList = { list?: readonly string[] | null; filter?: LabelFilter }
type IdList = { selectFromList?: readonly NamedEntry[] | null; includeId?: boolean; minLength?: number }

export interface RecordKinds {
  select: FieldType<string, PlainList>
  selectStringFromList: FieldType<string, { selectFromList?: readonly string[] | null }>
  selectForName_SetIdAsValue: FieldType<string, IdList>
  selectFor_IdName_SetIdAsValue: FieldType<
    string,
    { list?: readonly NamedEntry[] | null; filter?: LabelFilter }
  >
  selectFromListMultiple: FieldType<
    string[],
    { selectFromList?: readonly string[] | null; filter?: LabelFilter; minLength?: number }
  >
  nameLikeFromList: FieldType<Entry, ListSettings>
  nameLikeFromListMultiple: FieldType<Entry[], ListSettings & { showIds?: boolean }>
  nameLikeFromListClickable: FieldType<Entry, ListSettings>
  chooseWithList: FieldType<NamedEntry[], ChooserSettings>
  chooseWithListClickable: FieldType<NamedEntry[], ChooserSettings>
  implementorsList: FieldType<string | string[], { implementedClass: string; multi?: boolean }>
  nameLikeEntity: FieldType<EntityReference, NameSettings>
  nameLikeEntityMultiple: FieldType<EntityReference[], NameSettings>
  /** The records that this one was made from. */
  relatedRecord: FieldType<EntityReference[], { entity?: TulanRecord }>
}

const linkTo = rendererService.Renderer('ENTITY_RELATION')
/**
 * Takes the references alone: a kind's `show` is also handed the settings, which would otherwise
 * land in the renderer's second parameter, where 'display' belongs.
 */
const links = (references: unknown) => linkTo(references, 'display')

const namesOf = (entries: readonly Entry[], settings?: EntrySettings) =>
  entries.map((entry) => titleOf(entry, settings)).join('\n')

/**
 * Finds the entry behind a stored id. With the list [{ _id: '7', name: 'Ada' }], '7' gives "Ada",
 * or "7 - Ada" with `includeId`. An id that a filled list lacks, such as '9', is shown as it is;
 * while the list is missing or empty the result is an empty text, so no bare id appears before the
 * names are there.
 */
const nameOfId = (id: string, list: readonly NamedEntry[] | null | undefined, settings?: EntrySettings) => {
  const entry = list?.find((one) => idOf(one) === id)
  return entry ? titleOf(entry, settings) : list?.length ? id : ''
}

/** A choice that keeps the entry itself. */
const fromList = (
  multiple: boolean,
): KindDefinition<Entry | Entry[], ListSettings & { showIds?: boolean }> => ({
  input: ListInput,
  // `showIds` is folded into `includeId`, the setting that `titleOf` reads. Whatever isn't named
  // here, such as `filter`, `groupBy` or `load`, travels on inside `settings`.
  props({ selectFromList, minLength, hrefPath, showIds, ...settings }) {
    return {
      entries: selectFromList ?? [],
      isWaiting: selectFromList === undefined,
      settings: { ...settings, includeId: settings.includeId || showIds },
      multiple,
      minLength,
      newRecord: hrefPath && { type: hrefPath },
    }
  },
  show(chosen, { selectFromList, showIds, ...settings }) {
    // One entry and an array of entries take the same path. Each is swapped for the list's entry
    // with the same id, and stays as it was stored if the list is absent or no longer has it.
    const entries = [chosen].flat().map((entry) => entryIn(selectFromList, entry))
    return namesOf(entries, { ...settings, includeId: settings.includeId || showIds })
  },
})

/**
 * Takes the settings first and returns the function that describes one entry. Both the input and
 * `show` of the chooser go through it, so an entry has the same title in either place.
 */
const chosenItem = ({ itemName = 'name', filterName, idField, ...settings }: ChooserSettings) => {
  const { displayUniqueName, displayInternalUniqueName } = settings
  // The title comes from the first that applies: the filter's label for the name, the function,
  // the named property, then `titleOf`. With `itemName` 'code', { code: 'A1', name: 'Ada' } gives
  // "A1" and { name: 'Ada' } gives "Ada". Only a null or missing property falls through to
  // `titleOf`; an empty text stays.
  const nameOf = (entry: NamedEntry, fields: Record<string, string | undefined>) => {
    if (filterName) return labelOf(entry.name, filterName)
    return typeof itemName === 'function' ? itemName(entry) : (fields[itemName] ?? titleOf(entry))
  }
  return (entry: NamedEntry) => {
    const fields = entry as Record<string, string | undefined>
    const numbers = [
      displayUniqueName && entry.uniqueName,
      displayInternalUniqueName && fields.internalUniqueName,
    ]
    // An empty or missing `idField` property falls back to `idOf`, which tries `_id`, `id` and
    // `name` in that order.
    return {
      key: (idField && fields[idField]) || idOf(entry),
      title: nameOf(entry, fields),
      subtitle: joinDetails([...numbers, entry.chooseWithListDescription]),
      // A function, so the details are worked out only when somebody asks for them.
      apart: () => detailsOf(entry),
    }
  }
}

const chooser: KindDefinition<NamedEntry[], ChooserSettings> = {
  input: () => import('../inputs/ChooseWithList.vue'),
  // Null and undefined both become an empty list; unlike `fromList`, this input isn't told that
  // entries are still awaited.
  props: (settings) => ({
    entries: settings.referenceList ?? [],
    describe: chosenItem(settings),
    list1Name: settings.list1Name,
    list2Name: settings.list2Name,
    orders: settings.sort,
    movesAll: settings.movesAll,
  }),
  // Describes the entries as they were stored, without looking them up in `referenceList`.
  show: (chosen, settings) => chosen.map((entry) => chosenItem(settings)(entry).title).join('\n'),
  width: 12,
}

/**
 * `multiple` only tells the input how many records may be chosen; the search settings and the
 * links are the same for one and for many.
 */
const byName = (multiple: boolean): KindDefinition<EntityReference | EntityReference[], NameSettings> => ({
  input: () => import('../picker/NameSearchInput.vue'),
  props(settings) {
    const { entity, includeClassesToSearchEntityLike: classes } = settings
    // Only an explicit false leaves the own class out; undefined keeps it in. It also takes an
    // edited record that has a `_class`, otherwise nothing is excluded.
    const leavesOutOwn = settings.includeCurrentClassToSearchEntityLike === false && entity?._class
    // Companies without an id are dropped: [{ _id: 'a' }, {}] gives ['a']. Without the setting the
    // result is undefined, which differs from an empty list of companies.
    const companyIds = settings.companies?.flatMap(({ _id }) => _id ?? [])
    const excludedClasses = leavesOutOwn ? [entity._class] : []
    return { search: { classes, excludedClasses, companyIds }, entity, multiple }
  },
  show: links,
})

export const recordKinds: Definitions<RecordKinds> = {
  select: {
    input: ListInput,
    props: ({ list, filter }) => ({ entries: list ?? [], settings: { filter } }),
    // The value is a plain text, so without a filter it is its own title.
    show: (value, { filter }) => titleOf(value, { filter }),
    width: 4,
  },
  selectStringFromList: {
    input: ListInput,
    props: ({ selectFromList }) => ({ entries: selectFromList ?? [] }),
  },
  selectForName_SetIdAsValue: {
    input: ListInput,
    // `keepsId` goes with a value that is the id alone; `show` below relies on that when it
    // searches the list for it.
    props: ({ selectFromList, includeId, minLength }) => ({
      entries: selectFromList ?? [],
      isWaiting: selectFromList === undefined,
      settings: { includeId },
      minLength,
      keepsId: true,
    }),
    show: (id, { selectFromList, includeId }) => nameOfId(id, selectFromList, { includeId }),
  },
  selectFor_IdName_SetIdAsValue: {
    input: ListInput,
    props: ({ list, filter }) => ({ entries: list ?? [], settings: { filter }, keepsId: true }),
    // The id isn't shown before the name here, as this kind has no `includeId`.
    show: (id, { list, filter }) => nameOfId(id, list, { filter }),
  },
  selectFromListMultiple: {
    input: ListInput,
    props: ({ selectFromList, filter, minLength }) => ({
      entries: selectFromList ?? [],
      settings: { filter },
      minLength,
      multiple: true,
    }),
    show: (values, { filter }) => namesOf(values, { filter }),
  },
  nameLikeFromList: fromList(false),
  nameLikeFromListMultiple: fromList(true),
  nameLikeFromListClickable: { ...fromList(false), show: links },
  chooseWithList: chooser,
  chooseWithListClickable: { ...chooser, show: links },
  implementorsList: {
    input: () => import('../picker/ImplementorsInput.vue'),
    props: ({ implementedClass, multi }) => ({ implementedClass, multiple: multi }),
    // The value may be one class name or several; both end up as one name per line.
    show: (classes) => [classes].flat().map(classToDisplayName).join('\n'),
  },
  nameLikeEntity: byName(false),
  nameLikeEntityMultiple: byName(true),
  relatedRecord: byName(true),
}
