import type { Component, FunctionalComponent } from 'vue'

/**
 * What states resolve for those below them. A feature adds the names that others need:
 * `declare module '@/framework/router/stateDef' { interface StateValues { company: Company } }`
 */
export interface StateValues {}

/** Parameters that hold more than text, which only those outside the address can. Added like `StateValues`. */
export interface RichParams {}

/** A parameter without a value is absent. */
export type Params = RichParams & { readonly [name: string]: string | undefined }

/** Values of the state itself and of those above it; asking for one starts it. */
export type PendingValues = { readonly params: Params } & {
  readonly [Name in keyof StateValues]-?: Promise<StateValues[Name]>
}
export type SettledValues = { readonly params: Params } & Readonly<StateValues>

type Resolver<Value> = (values: PendingValues) => Value | Promise<Value>

export type LazyComponent = () => Promise<{ default: Component }>
/** A component, or how to load it. */
export type ViewComponent = Exclude<Component, FunctionalComponent> | LazyComponent

export interface ParamDef {
  value?: unknown
  /** A change neither leaves nor enters the state. */
  dynamic?: boolean
  /** Left out of the address, with its slash, while it has its default value. */
  squash?: boolean
  /** False: links from one page below the state to another don't take it along. They do unless told otherwise. */
  inherit?: boolean
}

/**
 * Describes the page to the frame around it; what a state leaves out comes from its parent.
 * Features add their own fields like those of `StateValues`.
 */
export interface StateData {
  /** Keys of the page's title and of the line below it; a page may show them itself, as records do. */
  pageHeader?: { title?: string; titleSmall?: string; isOnPage?: boolean }
  pageHeaderDisabled?: boolean
  sidebar?: { disabled?: boolean }
}

export interface StateDef {
  /** A dotted name stands under the part before its last dot. */
  name: string
  /** Only for names without a dot. */
  parent?: string
  abstract?: boolean
  /** Follows the parent's: "/employee/:employeeId?justSaved". Every parameter may be missing. */
  url?: string
  /** Parameters outside the address, and defaults of those in it. */
  params?: Record<string, string | null | ParamDef>
  /** Fills the parent's unnamed view; without one, the views of the states below take its place. */
  component?: ViewComponent
  /** Further views, as "header@" for one of the page frame or "hint" for one of the parent; null empties it. */
  views?: Record<string, ViewComponent | null>
  /** Values for the components' props of the same names, and for the states below. */
  resolve?: { [Name in keyof StateValues]?: Resolver<StateValues[Name]> } & Record<string, Resolver<unknown>>
  data?: StateData
  /** Runs once the state's values are there and before those of the states below are asked for. */
  onEnter?(values: SettledValues): void
  onExit?(): void
}
