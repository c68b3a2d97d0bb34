/*
 * Checks the palette against the real translations and the picture files on disk, then how a
 * company's own pictures join it.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { paletteOf } from './palette'

test.each(['en', 'tr'] as const)(
  'every symbol has its picture and a name of its own (%s)',
  async (language) => {
    await useRealTexts(language)
    // Without company pictures, the upload tile is all that must be filtered out.
    const symbols = Object.values(paletteOf([]))
      .flatMap(({ children }) => children)
      .filter(({ action }) => action !== 'upload')
    // Adding or removing a symbol in the catalogue means changing this number and the one below.
    expect(symbols).toHaveLength(127)
    expect(symbols.filter(({ src }) => !existsSync(`public${src}`))).toEqual([])
    // The translation key ends in the symbol's id, so a name containing the id points to a missing
    // text.
    expect(symbols.filter(({ name, id }) => !name || name.includes(id))).toEqual([])
    // Two symbols with the same name would make the set smaller than the list.
    expect(new Set(symbols.map(({ name }) => name)).size).toBe(127)
  },
)

test('pictures of a company come after the upload tile, small in the palette and whole on the drawing', () => {
  const [upload, picture] = paletteOf([{ _id: 'abc', name: 'Yard.png' }]).structure!.children
  expect(upload).toMatchObject({ id: 'customImage', action: 'upload' })
  expect(picture).toMatchObject({ id: 'custom_abc', name: 'Yard.png', index: 0 })
  expect(picture!.src).toMatch(/\/rest\/tulan\/resource\/binary-resource\/thumbnail\/abc$/)
  expect(picture!.srcOrjinal).toMatch(/\/rest\/tulan\/resource\/binary-resource\/abc$/)
})
