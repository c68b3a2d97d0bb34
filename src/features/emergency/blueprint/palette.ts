/*
 * Builds the palette from the symbol catalogue and a company's pictures, and records which entry a
 * placed symbol came from. Names are translated on each call, so they follow the language in use
 * then.
 */
import { clientConfig } from '@/core/config'
import type { TulanRecord } from '@/core/records/types'
import { t } from '@/ui/translate'
import type { Palette, PaletteEntry, PlacementSource } from './blueprint'
import { blueprintSymbolCatalogue, type SymbolCategory } from './symbolCatalogue'

const pictures = '/asset/images/blueprint'

const uploadTile = (): PaletteEntry => ({
  id: 'customImage',
  name: t('BLUEPRINT.UPLOAD_ITEMS'),
  src: `${pictures}/upload.png`,
  action: 'upload',
})

/**
 * The index counts the company's pictures alone: the first has 0 although it stands second, after
 * the upload tile.
 */
function uploadedPicture({ _id, name = '' }: TulanRecord, index: number): PaletteEntry {
  const files = `${clientConfig.restBaseUrl}/tulan/resource/binary-resource`
  return { id: `custom_${_id}`, name, src: `${files}/thumbnail/${_id}`, srcOrjinal: `${files}/${_id}`, index }
}

/** Everything that can be placed on a drawing, named in the user's language; `images` are the company's own. */
export function paletteOf(images: readonly TulanRecord[]): Palette {
  const categories = Object.entries<SymbolCategory>(blueprintSymbolCatalogue)
  return Object.fromEntries(
    categories.map(([key, { icon, name, children }]) => {
      // Name and src come after the spread and so replace any that the catalogue gives. The file
      // is found by category key and symbol id, so renaming either means moving the picture.
      const symbols = children.map((symbol) => ({
        ...symbol,
        name: t(`BLUEPRINT.SYMBOLS.${symbol.id}`),
        src: `${pictures}/ISO7010/${key}/${symbol.id}.svg`,
      }))
      // Just the structure category gets the upload tile and the company's pictures, placed before
      // its symbols.
      const own = key === 'structure' ? [uploadTile(), ...images.map(uploadedPicture)] : []
      return [key, { icon, name: t(name), children: [...own, ...symbols] }]
    }),
  )
}

export const sourceOf = ({ id, name, src }: PaletteEntry, category: string): PlacementSource => ({
  sourceId: id,
  sourceCategory: category,
  sourceName: name,
  sourceSrc: src,
})
