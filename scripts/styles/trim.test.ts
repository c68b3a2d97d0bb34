/*
 * Feeds small style sheets and snippets of source to the trimming functions and compares what is
 * left.
 */
import { parse } from 'postcss'
import { expect, test } from 'vitest'
import { dropUnusedRules } from './trim.ts'
import { classFinder, iconNames } from './usedNames.ts'

function kept(css: string, ...sources: string[]): string {
  // The tree is changed in place and printed afterwards.
  const root = parse(css)
  dropUnusedRules(root, classFinder(sources))
  return root.toString()
}

test.each([
  ['named in a template', '.d-md-flex{}', ['<p class="pa-2 d-md-flex">']],
  ['built from a prop', '.rounded-lg{}', ['`rounded-${value}`', '<v-card rounded="lg">']],
  ['built by adding', '.elevation-2{}', ["'elevation-' + level", 'elevation: 2']],
  ['built by the grid', '.order-md-2{}', ['<v-col order-md="2">']],
  ['only excluded by another class', '.pa-2:not(.unused){}', ['pa-2']],
  ['absent from the selector', ':root{}', []],
])('a rule stays whose class is %s', (_name, css, sources) => {
  expect(kept(css, ...sources)).toBe(css)
})

test('unused selectors go, and the media queries that they leave empty', () => {
  // `pa-1` isn't kept for being the beginning of `pa-12`, nor `d-print-none` for its parts, as no
  // source builds names from `d-print-`.
  expect(kept('.pa-1,.pa-12{}@media print{.d-print-none{}}', 'pa-12 print none')).toBe('.pa-12{}')
})

test('icons are found by their name, or by their ending in a file that builds names', () => {
  // Only the second text builds names, so its quoted `bold` is an icon and `user` is not.
  const sources = ["icon: 'far fa-file-pdf', tab: 'user'", "['bold'].map((name) => `fa-${name}`)"]
  expect([...iconNames(sources)]).toEqual(['fa-file-pdf', 'fa-bold'])
})
