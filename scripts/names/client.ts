// Runs inside the bundle that `loadClient` makes, where "@/" and `import.meta.glob` work.
import { DefType, type StateObject } from '@uirouter/core'
import { otherAddresses } from '@/catalog/addresses'
import { builtInTrees } from '@/catalog/menu'
import { recordTypes } from '@/catalog/recordTypes'
import { entityRegistry } from '@/catalog/recordTypes/entityRegistry'
import type { InterfaceName } from '@/catalog/recordTypes/interfaceNames'
import { typeInfoBaseTable } from '@/catalog/typeInfo'
import { modules } from '@/features'
import type { Module } from '@/framework/declaration/defineModule'
import { builtInKinds as builtInFields } from '@/framework/fields/builtInKinds'
import { enrichModule } from '@/framework/modules/enrichModule'
import { placeCustomItem } from '@/framework/modules/menuPlacements'
import { recordAddress, recordName } from '@/framework/modules/names'
import { builtInKinds as builtInRenderers } from '@/framework/renderers/builtInKinds'
import { rendererService } from '@/framework/renderers/rendererService'
import { orphanStates, useRouter } from '@/framework/router/router'
import type { ViewComponent } from '@/framework/router/stateDef'
import { loadComponent, type ViewDeclaration } from '@/framework/router/views'
import { moduleStates } from '@/framework/states/moduleStates'
import { baseStats } from '@/catalog/tiles'
import { statDefs } from '@/framework/tiles/statDefs'
import { typeInfo } from '@/framework/typeInfo/typeInfo'
import { registerPages } from '@/shell/main/registerPages'
import { page } from '@/core/page'
import { menuNames } from './menuNames'
import type { Mention, NameKind } from './mentions'
import type { CheckedModule } from './moduleChecks'

/** A state that can be opened. */
export interface PageState {
  name: string
  /** Of its module, or "src/shell". */
  folder: string
  area: string
  /** The parameters of its path, each with the address of the records whose id it holds, if any. */
  params: { name: string; address?: string }[]
  /** Of its module's record type. */
  recordAddress?: string
  /** Shows the list of a record type. */
  isList: boolean
  /** Written by hand, and not derived from a definition. */
  isHandWritten: boolean
  /** Has no page of its own and leads on to another state. */
  isAlias: boolean
}

export interface Client {
  states: PageState[]
  modules: CheckedModule[]
  known: Record<NameKind, Set<string>>
  /** The parameters that each built state takes. */
  parameters: Map<string, string[]>
  mentions: Mention[]
  /** The beginnings of the texts' keys, by the name of the label. */
  prefixes: Map<string, string | undefined>
  /** Keys of the texts that the declarations name or imply; a group of texts ends with its dot. */
  texts: { key: string; where: string }[]
  /** The components of states, with the names of the values that each state hands over. */
  views: { file: string; state: string; values: string[] }[]
  faults: string[]
}

const shell = 'src/shell'
const { stateRegistry, urlService } = useRouter()

/** A definition that can't be completed is among the faults of the registration already. */
function enriched({ definition }: Module) {
  try {
    return definition && enrichModule(definition)
  } catch {
    return undefined
  }
}

function describeModule(path: string, declared: Module = {}) {
  const file = path.replace('.', 'src/features')
  const module = enriched(declared)
  const states = [...(module ? moduleStates(module, declared.pages ?? {}) : []), ...(declared.states ?? [])]
  return {
    file,
    folder: file.replace('/module.ts', ''),
    declared,
    module,
    states: states.map(({ name }) => name),
  }
}
type Described = ReturnType<typeof describeModule>

const componentsOf = (state: StateObject): ViewComponent[] =>
  Object.values(state.views ?? {}).flatMap((view) => (view as ViewDeclaration).component ?? [])

/** ":nearMissId" holds the id of a record at "near-miss". */
function addressesByParam(all: Described[]): Map<string, string> {
  const addresses = [...otherAddresses, ...recordTypes.map(({ path }) => path)]
  const paramOf = (entityPath: string) => `${recordName({ entityPath })}Id`
  return new Map([
    ...addresses.map((address) => [paramOf(address.split('/').at(-1)!), address] as const),
    ...addresses.map((address) => [paramOf(address), address] as const),
    ...all
      .flatMap(({ module }) => module?.primaryEntity ?? [])
      .map((entity) => [paramOf(entity.entityPath), recordAddress(entity)] as const),
  ])
}

function describeState(state: StateObject, addresses: Map<string, string>, owner?: Described): PageState {
  const folder = owner?.folder ?? shell
  return {
    name: state.name,
    folder,
    area: folder.split('/')[2] ?? 'shell',
    params: state
      .parameters()
      .filter((param) => param.location === DefType.PATH && !param.squash && param.config.value == null)
      .map(({ id }) => ({ name: id, address: addresses.get(id) })),
    recordAddress: owner?.module && recordAddress(owner.module.primaryEntity),
    isList: !!state.self.data?.list,
    isHandWritten: !owner || !!owner.declared.states?.some(({ name }) => name === state.name),
    isAlias: !!state.self.redirectTo && !componentsOf(state).length,
  }
}

async function viewsOf(state: StateObject): Promise<Client['views']> {
  const values = state.path.flatMap(({ resolvables }) => resolvables.map(({ token }) => String(token)))
  const components = await Promise.all(componentsOf(state).map(loadComponent))
  return components.flatMap((component) => {
    const { file } = component as { file?: string }
    return file ? { file, state: state.name, values } : []
  })
}

/** A record's link is good when a real page answers to its address. */
function linkExists(href: string): boolean {
  const id = '0'.repeat(24)
  const [path] = `/${href.replace(/\$\{[^}]*\}/g, id)}${href.includes('?') ? '' : `/${id}`}`.split('?')
  const rule = urlService.match({ path: path! })?.rule as { state?: StateObject } | undefined
  return !!rule?.state
}

/** A feature's kind takes the place of a built-in one without a word. */
function doubledKinds({ file, declared }: Described): string[] {
  const renderers = Object.keys(declared.renderers ?? {}).filter((name) => name in builtInRenderers)
  const fields = Object.keys(declared.fieldKinds ?? {}).filter((name) => builtInFields[name]?.input)
  return [...renderers, ...fields].map((name) => `${file}: kind "${name}" is built in already`)
}

/** A kind that says no address of its own links to where the type info has a type of the kind's name. */
function kindsWithoutAddress({ file, declared }: Described): string[] {
  const { getDetailAddress } = typeInfo
  const unknown = new Set<string | undefined>()
  typeInfo.getDetailAddress = (target) => {
    if (!typeInfo.getTypeInfo(target.type)) unknown.add(target.type)
    return getDetailAddress(target)
  }
  const kinds = Object.keys(declared.renderers ?? {})
  for (const kind of kinds)
    try {
      rendererService.Renderer(kind)('0'.repeat(24), 'display', { name: 'Name', uniqueName: '1' })
    } catch {
      // It shows no record by its id.
    }
  typeInfo.getDetailAddress = getDetailAddress
  return kinds
    .filter((kind) => unknown.has(kind))
    .map((kind) => `${file}: nobody knows the address of the records that kind "${kind}" links to`)
}

function missingScreens({ file, folder, declared: { pages = {} }, module, states }: Described): string[] {
  if (!module) return []
  const { sref, isExcelImportable } = module.primaryEntity
  const { list, import: hasImport = isExcelImportable } = module.ui.states ?? {}
  const lacksList = list !== false && !pages.list && !states.includes(sref)
  return [
    ...(lacksList ? [`${file}: List directive missing: ${folder} has no list page`] : []),
    ...(hasImport && !pages.import
      ? [`${file}: Import controller missing: ${folder} has no import page`]
      : []),
  ]
}

/** The state of a new record or an import: "company.new-zone", "company.newZone", "zone-new", "zone-import". */
const makesRecords = /(^|[.-])new(?=[-A-Z]|$)|import$/

/** Nobody should fill in a form that the server won't take from them. */
const formsForAnybody = ({ file, declared }: Described): string[] =>
  (declared.states ?? [])
    .filter(({ name, component, data }) => component && makesRecords.test(name) && !data?.createPermission)
    .map(
      ({ name }) =>
        `${file}: state '${name}' makes records but doesn't say who may: data: { createPermission }`,
    )

/** Records of such types are listed on the pages of others, or their type is among the choices of a field. */
const namedByType: InterfaceName[] = [
  'AuthorizationDelegationOwningEntity',
  'InspectedEntity',
  'StemmableEntity',
  'Taggable',
]
const namelessTypes = (): string[] =>
  [...entityRegistry].flatMap(([type, { interfaces }]) =>
    namedByType.some((name) => interfaces.includes(name)) && !typeInfo.getTypeInfo(type)?.name
      ? [`src/catalog/typeInfo: nothing names the type ${type}`]
      : [],
  )

export async function describeClient(): Promise<Client> {
  // The faults are returned as well.
  const { error } = console
  console.error = () => {}
  const faults = registerPages()
  console.error = error
  // List screens load only for a user who may see them.
  page.user = { mayList: () => true, hasPermissions: () => true } as never

  const all = Object.entries(modules).map(([path, declared]) => describeModule(path, declared))
  const ownerOf = new Map(all.flatMap((owner) => owner.states.map((name) => [name, owner] as const)))
  const fileOf = (state: string) => ownerOf.get(state)?.file ?? shell
  const states = stateRegistry.get().flatMap((state) => (state.name ? state.$$state!() : []))
  const addresses = addressesByParam(all)

  const placements = all.flatMap(({ file, declared, module, states: own }) => [
    ...(module?.ui.menuItems ?? []).map((placement) => ({ ...placement, where: file, states: own })),
    ...(declared.menuItems ?? []).map((item) => ({ ...placeCustomItem(item), where: file, states: own })),
  ])
  const menu = menuNames(builtInTrees, placements)
  const tileOwners = new Map(
    all.flatMap(({ file, declared }) => declared.tiles?.map((tile) => [tile, file]) ?? []),
  )
  const tiles = [...baseStats, ...statDefs].map((tile) => {
    const owner = all.find(({ module }) => module?.ui.statDefs.some(({ testId }) => testId === tile.testId))
    return { tile, where: tileOwners.get(tile) ?? owner?.file ?? 'src/catalog/tiles' }
  })
  const types = [
    ...Object.values(typeInfoBaseTable.valueMap).map((info) => ({ info, where: 'src/catalog/typeInfo' })),
    ...all.flatMap(({ file, declared, module }) =>
      [...(module?.ui.typeInfo ?? []), ...(declared.typeInfo ?? [])].map(({ info }) => ({
        info,
        where: file,
      })),
    ),
  ]
  const links = types.flatMap(({ info: { href }, where }): Mention[] =>
    href && href !== '#' ? [{ kind: 'link', name: href, where }] : [],
  )
  const labels = all.flatMap(({ file, declared }) =>
    Object.entries(declared.labels ?? {}).map(([name, { prefix }]) => ({ name, prefix, where: file })),
  )
  const textsAt = (where: string, ...keys: (string | undefined)[]) =>
    keys.flatMap((key) => (key ? { key, where } : []))

  return {
    states: states
      .filter((state) => !state.self.abstract)
      .map((state) => describeState(state, addresses, ownerOf.get(state.name))),
    modules: all.flatMap(({ folder, declared, module }) =>
      module ? { folder, module, menu: declared.definition!.ui.menu } : [],
    ),
    known: {
      state: new Set(states.map(({ name }) => name)),
      menu: menu.known,
      link: new Set(links.map(({ name }) => name).filter(linkExists)),
      label: new Set(labels.map(({ name }) => name)),
      renderer: new Set([
        ...Object.keys(builtInRenderers),
        ...all.flatMap(({ declared }) => Object.keys(declared.renderers ?? {})),
        ...all.flatMap(({ module }) => module?.primaryEntity.entityName ?? []),
      ]),
    },
    parameters: new Map(states.map((state) => [state.name, state.parameters().map(({ id }) => id)])),
    prefixes: new Map(labels.map(({ name, prefix }) => [name, prefix])),
    mentions: [
      ...menu.mentions,
      ...links,
      ...tiles.flatMap(({ tile, where }): Mention[] =>
        tile.state ? [{ kind: 'state', name: tile.state.name, where }] : [],
      ),
    ],
    texts: [
      ...menu.texts,
      ...states.flatMap(({ name, data }) =>
        textsAt(`${fileOf(name)} (state ${name})`, data?.pageHeader?.title, data?.pageHeader?.titleSmall),
      ),
      ...tiles.flatMap(({ tile, where }) => textsAt(where, tile.name, tile.description, tile.linkname)),
      ...types.flatMap(({ info, where }) => textsAt(where, info.name)),
      ...labels.flatMap(({ prefix, where }) => (prefix ? textsAt(where, `${prefix}.`) : [])),
    ],
    views: (await Promise.all(states.map(viewsOf))).flat(),
    faults: [
      ...faults.map((fault) => fault.replace(/^\./, 'src/features')),
      ...orphanStates().map(
        ({ name, parent }) => `${fileOf(name)}: state '${name}' has no parent '${parent}'`,
      ),
      ...all.flatMap(doubledKinds),
      ...all.flatMap(kindsWithoutAddress),
      ...all.flatMap(missingScreens),
      ...all.flatMap(formsForAnybody),
      ...namelessTypes(),
    ],
  }
}
