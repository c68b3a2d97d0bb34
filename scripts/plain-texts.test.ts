/*
 * Runs both text finders over small samples and compares the complete lists, so a text too many
 * fails as well as one too few.
 */
import { expect, test } from 'vitest'
import { plainTexts, plainTextsInCode } from './plain-texts'

test('finds texts that are in one language only', () => {
  const component = `<script setup lang="ts">const a = 1 < 2</script>
<template>
  <p title="ZONE.NAME">{{ $t('ZONE.NAME') }} · 3 %<kbd>Ctrl</kbd></p>
  <v-btn label="New zone">Save it</v-btn>
  <p :title="isNew ? 'New' : t('ZONE.NAME')">{{ isNew && 'Not stored yet' }}{{ $t(isNew ? 'A.B' : 'A.C') }}</p>
  <v-btn :label="isNew ? 'ZONE.NEW' : name" :title="zone || 'ZONE.NAME'" :kind="'text'" />
  <!-- Made anew each time. -->
  <p><span lang="tr">Sorumlu</span><b translate="no">QR SMS</b></p>
</template>`
  expect(plainTexts(component)).toEqual([
    { line: 4, text: 'New zone' },
    { line: 4, text: 'Save it' },
    { line: 5, text: 'New' },
    { line: 5, text: 'Not stored yet' },
  ])
})

// `Ayşe Demir` has two words but stands under `name`, which isn't among the fields that are
// searched.
test('finds texts of one language in a script', () => {
  const code = `column({ label: 'ZONE.NAME', title: t('ZONE.NAME') })
const button = { label: 'Save and close', name: 'Ayşe Demir' }
myalert('pop-error', 'Choose a zone first')`
  expect(plainTextsInCode(code)).toEqual([
    { line: 2, text: 'Save and close' },
    { line: 3, text: 'Choose a zone first' },
  ])
})
