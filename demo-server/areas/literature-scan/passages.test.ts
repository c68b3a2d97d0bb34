/*
 * Checks `findPassages` with three sentences on two pages: Turkish upper case, longer keywords
 * before shorter ones, beginnings of words, sentence borders, and special characters taken
 * literally.
 */
import { expect, test } from 'vitest'
import { findPassages } from './passages.ts'

test.each([
  [['Zalorin'], ['<em>ZALORİN</em> verildi.']],
  [['iğne', 'döküntü'], ['Yaygın <em>döküntü</em> görüldü.']],
  [['zalo', 'zalorin'], ['<em>ZALORİN</em> verildi.']],
  [['rin'], []],
  [['görüldü. Yay'], []],
  [['(a+'], []],
  [[], []],
])('%j are found in whole sentences, at the beginning of words', (keywords, passages) => {
  const pages = [['ZALORİN verildi. Yaygın döküntü görüldü.'], ['Sonuç yok.']]
  expect(findPassages(pages, keywords)).toEqual(passages)
})
