import type { Component } from 'vue'
import type { Cell } from '../renderers/rendererKind'
import type { ChoiceKinds } from './kinds/choices'
import type { DateKinds } from './kinds/dates'
import type { ReadOnlyKinds } from './kinds/readOnly'
import type { RecordKinds } from './kinds/records'
import type { RichKinds } from './kinds/rich'
import type { TextKinds } from './kinds/texts'

/** What a field of some kind holds, and what can be set on it beside what every field has. */
export interface FieldType<Value, Settings extends object = object> {
  value: Value | null | undefined
  settings: Settings
}

/**
 * The kinds by name. A feature adds its own:
 * `declare module '@/framework/fields/fieldKinds' { interface FieldKinds { rating: FieldType<number> } }`
 */
export interface FieldKinds
  extends TextKinds, ChoiceKinds, DateKinds, RecordKinds, ReadOnlyKinds, RichKinds {}

export type FieldKind = keyof FieldKinds
export type ValueOf<Kind extends FieldKind> = FieldKinds[Kind]['value']
export type SettingsOf<Kind extends FieldKind> = FieldKinds[Kind]['settings']

/** Of twelve columns. */
export type Width = 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 10 | 11 | 12

export interface KindDefinition<Value = unknown, Settings = object> {
  /**
   * Edits the value; a function loads it. Gets label, hint and error as the kit's own inputs do, and may
   * emit `problem` with what is wrong with a text that stands for no value. Without an input the value is
   * only shown.
   */
  input?: Component | (() => Promise<Component>)
  /** For the input; what the field was given unless there is more to say. */
  props?(settings: Settings): object
  /** What an empty field holds once it is edited. */
  preset?(settings: Settings): unknown
  /** What a reader sees of the value; the value itself unless given. */
  show?(value: NonNullable<Value>, settings: Settings): Cell
  /** Shows what a cell can't; gets the value, the label and the settings. */
  display?: Component | (() => Promise<Component>)
  /** Replaces the default test for emptiness. An empty value is not shown, and asked for where one is required. */
  isEmpty?(value: Value): boolean
  /** What is wrong with a value that isn't empty; some rules are only for what the user has just chosen. */
  check?(value: NonNullable<Value>, settings: Settings, wasChanged: boolean): string | undefined
  width?: Width
}

export type Definitions<Kinds> = {
  [Kind in keyof Kinds]: Kinds[Kind] extends FieldType<infer Value, infer Settings>
    ? KindDefinition<Value, Settings>
    : never
}

const added = new Map<string, KindDefinition<never, never>>()

/** Adds a kind, or gives an input to one that could only show its value. Modules use `fieldKinds`. */
export function registerFieldKind<Kind extends FieldKind>(
  name: Kind,
  definition: KindDefinition<ValueOf<Kind>, SettingsOf<Kind>>,
): void {
  added.set(name, definition)
}

export const addedKind = (name: string): KindDefinition<never, never> | undefined => added.get(name)
