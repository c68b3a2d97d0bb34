/*
 * Mounts a small player among other controls and sends it one key per case. Each case checks two
 * things that belong together: whether `press` was asked, and whether the browser's own reaction
 * was cancelled.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, useTemplateRef } from 'vue'
import { usePlayerKeys } from './playerKeys'

const press = vi.fn<(key: string) => boolean>((key) => key !== 'x')
const Player = defineComponent({
  template: '<div ref="box"><button id="own" /><input id="volume" type="range" /></div>',
  setup() {
    const box = useTemplateRef<HTMLElement>('box')
    usePlayerKeys({ element: () => box.value, press })
  },
})

beforeEach(() => press.mockClear())

test.each([
  ['on the page', 'text', ' ', true],
  ['in a field', 'field', ' ', false],
  ['on a button', 'button', ' ', false],
  ['on a button', 'button', 'ArrowLeft', false],
  ["on the player's own button", 'own', ' ', false],
  ["on the player's own button", 'own', 'ArrowLeft', true],
  ["on the player's volume", 'volume', 'ArrowLeft', false],
  ['in a dialog above the player', 'dialog', ' ', false],
])('a key %s (%s, "%s") moves the video: %s', (_place, id, key, isUsed) => {
  // The dialog lies outside `main`, so it doesn't contain the player and a key pressed in it finds
  // no receiver.
  document.body.innerHTML =
    '<p id="text"></p><input id="field"><button id="button"></button><div role="dialog"><p id="dialog"></p></div><main></main>'
  const player = mount(Player, { attachTo: document.querySelector('main')! })
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
  document.getElementById(id)!.dispatchEvent(event)
  expect(press).toHaveBeenCalledTimes(isUsed ? 1 : 0)
  expect(event.defaultPrevented).toBe(isUsed)
  // Takes the player off the list that mounted players share, so the next case doesn't start with
  // this one still on it.
  player.unmount()
})
