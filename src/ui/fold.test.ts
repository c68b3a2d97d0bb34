/*
 * Runs fold over a table of texts, the last long enough to be folded in pieces: 9000 units split
 * at 4096 and 8192.
 */
import { expect, it } from 'vitest'
import { fold } from './fold'

it.each([
  ['İSTANBUL ve ISPARTA, ılık', 'istanbul ve isparta, ilik'],
  ['Çalışma Güvenliği ÖLÇÜM', 'calisma guvenligi olcum'],
  ['Straße, Œuvre', 'strasse, oeuvre'],
  ['Eignungs\u00ADbescheinigung', 'eignungsbescheinigung'],
  ['Đakovo Žlijeb, Şəki, Brăila', 'dakovo zlijeb, seki, braila'],
  ['Ёлка', 'елка'],
  ['cafe\u0301 \u0001\u0002\uffff 👷', 'cafe \u0001\u0002 👷'],
  ['Ü'.repeat(9000), 'u'.repeat(9000)],
])('folds %.30s', (text, folded) => {
  expect(fold(text)).toBe(folded)
})
