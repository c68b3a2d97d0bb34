/*
 * Renders company values through the registered renderer and compares the plain text for sorting
 * and filtering with the text and links of the display markup.
 */
import { beforeAll, expect, it } from 'vitest'
import { type RenderType, rendererService } from '@/framework/renderers/rendererService'
import { addTexts, useTexts } from '@/ui/translate'
import { companyCell } from './companyCell'

beforeAll(async () => {
  addTexts('en', { UNDEFINED: 'None' })
  await useTexts('en')
  rendererService.register({ COMPANY: companyCell })
})

const render = (value: unknown, type: RenderType, row?: object) =>
  String(rendererService.Renderer('COMPANY')(value, type, row))
/**
 * The markup characters in the name tell plain text from escaped markup: sorting must get them as
 * they are, while for display an unescaped b tag would become an element and be lacking in
 * textContent.
 */
const mill = { _id: 'm', type: 'COMPANY', name: 'Mill <b>&' }
const lab = { _id: 'l', type: 'PHARMACOMPANY', name: 'Lab' }

it.each([
  ['m', { name: 'Mill' }, 'Mill', ['#/company/m']],
  [[mill, lab], {}, 'Mill <b>&, Lab', ['#/company/m', '#/company/l']],
  ['m', {}, 'None', []],
  [null, { name: 'Mill' }, 'None', []],
  [[], {}, 'None', []],
])('%j of %j is called "%s"', (value, row, name, addresses) => {
  for (const type of ['sort', 'filter'] as const) expect(render(value, type, row)).toBe(name)
  const cell = document.createElement('div')
  cell.innerHTML = render(value, 'display', row)
  expect(cell.textContent).toBe(name)
  expect([...cell.querySelectorAll('a')].map((link) => link.getAttribute('href'))).toEqual(addresses)
})
