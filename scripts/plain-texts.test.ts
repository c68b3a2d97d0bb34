import { expect, test } from 'vitest'
import { plainTexts } from './plain-texts'

test('finds texts that are in one language only', () => {
  const component = `<script setup lang="ts">const a = 1 < 2</script>
<template>
  <p title="ZONE.NAME">{{ $t('ZONE.NAME') }} · 3 %<kbd>Ctrl</kbd></p>
  <v-btn label="New zone">Save it</v-btn>
  <p><span lang="tr">Sorumlu</span><b translate="no">QR SMS</b></p>
</template>`
  expect(plainTexts(component)).toEqual([
    { line: 4, text: 'New zone' },
    { line: 4, text: 'Save it' },
  ])
})
