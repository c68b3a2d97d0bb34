/*
 * Spells out which symbols the palette offers, by category, as bare ids with an optional action.
 * The ISO 7010 ids are built by `signs`: 'F' with '001' gives ISO_7010_F001, and since '001' is
 * also in `onWalls`, that entry gets 'attach-to-wall'. A number outside `onWalls` gets no `action`
 * key at all. The numbers are split at single spaces, so a list continued in a second string needs
 * the space before the quote, or '025' and '026' would fuse into one id. `satisfies` checks the
 * shape but keeps the exact category keys in the type.
 */
import type { PaletteCategory, PaletteEntry } from './blueprint'

/** The palette's categories without their pictures; names and images are found by the ids. */
export interface SymbolCategory extends Omit<PaletteCategory, 'children'> {
  /**
   * Several entries below leave `action` out, so whoever reads this list has to cope with its
   * absence. Picking the two fields from `PaletteEntry` keeps their types in step with the
   * palette's own.
   */
  children: Pick<PaletteEntry, 'id' | 'action'>[]
}

/** Signs by the letter of their class and their numbers. */
const signs = (letter: string, numbers: string, onWalls: string[] = []): SymbolCategory['children'] =>
  numbers.split(' ').map((number) => ({
    id: `ISO_7010_${letter}${number}`,
    ...(onWalls.includes(number) && { action: 'attach-to-wall' }),
  }))

/** In the order of the palette. */
export const blueprintSymbolCatalogue = {
  /** Filled with the company's pictures. */
  structure: { icon: 'fas fa-upload', name: 'BLUEPRINT.UPLOADED_ITEMS', children: [] },
  architectural: {
    icon: 'fas fa-building',
    name: 'BLUEPRINT.ARCHITECTURAL',
    children: [
      { id: 'Location_pin_icon' },
      { id: 'North_Pointer', action: 'place' },
      { id: 'window', action: 'attach-to-wall' },
      { id: 'door', action: 'attach-to-wall' },
      { id: 'door-double', action: 'attach-to-wall' },
      { id: 'elevator', action: 'place' },
      { id: 'stairs', action: 'place' },
      { id: 'donenmerdiven' },
      { id: 'tekmerdiven', action: 'place' },
    ],
  },
  mandatory: {
    icon: 'fas fa-hard-hat',
    name: 'BLUEPRINT.PPE',
    children: signs(
      'M',
      '003 004 007 008 009 010 011 013 014 015 016 017 018 019 021 023 024 026 032 047 048 056 057 059 061',
    ),
  },
  emergency: {
    icon: 'fas fa-first-aid',
    name: 'BLUEPRINT.EMERGENCY',
    children: [
      ...signs(
        'E',
        '001 002 003 004 007 008 009 010 011 012 013 015 020 021 024 026 027 028 029 030 060 061 070',
      ),
      { id: 'ISO_Exit_-_Down_Left' },
    ],
  },
  fire: {
    icon: 'fas fa-fire',
    name: 'BLUEPRINT.FIRE',
    children: signs('F', '001 002 003 004 005 006 007 008 009 010 011 012 013 014 015 016', [
      '001',
      '002',
      '005',
      '006',
      '007',
    ]),
  },
  prohibition: {
    icon: 'fas fa-ban',
    name: 'BLUEPRINT.PROHIBITION',
    children: signs('P', '002 003 004 005 006 011 013 016 022 023 024 027 039 042'),
  },
  warning: {
    icon: 'fas fa-exclamation-triangle',
    name: 'BLUEPRINT.WARNING',
    children: signs(
      'W',
      '001 002 003 004 005 006 007 008 009 010 011 012 013 014 015 016 017 018 019 020 021 022 023 024 025 ' +
        '026 027 028 029 035 036 037 038 041 042 071 072 080 087',
    ),
  },
} satisfies Record<string, SymbolCategory>
