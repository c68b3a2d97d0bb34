import type { EntityReference, TulanRecord } from '@/core/records/types'

/** The floor plan of a company, drawn on its page. */
export interface Blueprint extends TulanRecord {
  /** What the server says of the user's rights. */
  availableOperations?: { operations?: { DELETE?: boolean } }
  /** The stored drawing, as text. */
  json?: string
  /** The emergency plans it belongs to. */
  stemmingEntityRefs?: EntityReference[]
}

export const blueprintClass = 'com.halvestor.tulan.model.blueprint.Blueprint'

/** A symbol or picture that can be placed on a drawing. */
export interface PaletteEntry {
  id: string
  name: string
  /** What its tile shows. */
  src: string
  /** The whole picture, where the tile shows a smaller one. */
  srcOrjinal?: string
  /** Its position among the company's pictures. */
  index?: number
  /** `upload` opens the upload dialog; everything else is placed. */
  action?: 'upload' | 'place' | 'attach-to-wall'
}

export interface PaletteCategory {
  icon: string
  name: string
  children: PaletteEntry[]
}

/** By the category's key, in the order of the palette. */
export type Palette = Record<string, PaletteCategory>

/** What a placed symbol keeps of the palette entry it came from. */
export interface PlacementSource {
  sourceId: string
  sourceCategory: string
  sourceName: string
  sourceSrc: string
}
