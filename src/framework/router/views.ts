import {
  type PathNode,
  type StateObject,
  type ViewConfig,
  type ViewContext,
  ViewService,
  type _ViewDeclaration,
} from '@uirouter/core'
import type { Component, InjectionKey } from 'vue'
import { loadFile } from '@/ui/loadFile'
import type { LazyComponent, ViewComponent } from './stateDef'

export interface ViewDeclaration extends _ViewDeclaration {
  component?: ViewComponent | null
}

/** Where a `UiView` stands: its full name, and the state whose component holds it. */
export interface ViewPlace {
  readonly fqn?: string
  readonly context: ViewContext
}

export const viewType = 'vue'
export const viewPlace: InjectionKey<ViewPlace> = Symbol('view')

const isLazy = (component?: ViewComponent): component is LazyComponent => typeof component === 'function'
export const loadComponent = async (component: ViewComponent): Promise<Component> =>
  isLazy(component) ? (await loadFile(component)).default : component

/** Values for anything else would fall through to the component's root element. */
export function propNames(component: Component): string[] {
  const { props = [] } = component as { props?: string[] | object }
  return Array.isArray(props) ? props : Object.keys(props)
}

const nothing: Component = { render: () => null }
let lastId = 0

/** What the resolves along the path gave; the innermost of each name counts. */
export function valuesOf(path: PathNode[]): Record<string, unknown> {
  return Object.fromEntries(path.flatMap((node) => node.resolvables).map(({ token, data }) => [token, data]))
}

/** One view of an entered state. */
export class StateView implements ViewConfig {
  readonly $id = ++lastId
  loaded = false
  /** Undefined for a state that only makes room for the states below it. */
  component?: Component
  private loading?: Promise<this>

  constructor(
    readonly path: PathNode[],
    readonly viewDecl: ViewDeclaration,
  ) {}

  load(): Promise<this> {
    return (this.loading ??= this.loadComponent())
  }

  private async loadComponent(): Promise<this> {
    const { component } = this.viewDecl
    this.component = component === null ? nothing : component && (await loadComponent(component))
    this.loaded = true
    return this
  }

  get props(): Record<string, unknown> {
    const values = valuesOf(this.path)
    const names = propNames(this.component!).filter((name) => name in values)
    return Object.fromEntries(names.map((name) => [name, values[name]]))
  }
}

/** Tells the engine which `UiView` each declared view fills. */
export function placeViews(state: StateObject): Record<string, ViewDeclaration> {
  const place = (name: string, view: ViewDeclaration): ViewDeclaration => {
    const { uiViewName, uiViewContextAnchor } = ViewService.normalizeUIViewTarget(state, name)
    return {
      ...view,
      $type: viewType,
      $context: state,
      $name: name,
      $uiViewName: uiViewName,
      $uiViewContextAnchor: uiViewContextAnchor,
    }
  }
  return Object.fromEntries(
    Object.entries(state.self.views ?? {}).map(([name, view]) => [name, place(name, view)]),
  )
}
