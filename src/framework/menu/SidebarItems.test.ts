/*
 * Mounts the sidebar entries with three custom items and checks first which ones show, then
 * clicks, then keys. The steps share one mounted menu and build on each other: the click on Tasks
 * must finish before its mark as the current page is checked, and each key starts from the focus
 * that the last one left.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { registerStates, useState } from '@/framework/router/router'
import { events } from '@/ui/events'
import { vuetify } from '@/ui/theme/vuetify'
import SidebarItems from './SidebarItems.vue'
import { topMenuService } from './topMenuService'

test('entries are links that lead there once, and the arrow keys move through them', async () => {
  registerStates(['tasks', 'drills'].map((name) => ({ name, url: `/${name}` })))
  page.user = new SessionUser({ _id: 'u1', account: { _id: 'u1' } })
  topMenuService.setCustomItems([
    { label: 'Tasks', sref: 'tasks' },
    { label: 'Empty', subItems: [] },
    { label: 'Safety', subItems: [{ label: 'Drills', sref: 'drills' }] },
  ])
  // Only an element in the document can take the focus that `press` reads.
  const menu = mount(SidebarItems, {
    props: { items: topMenuService.items.filter((item) => item.temp) },
    global: { plugins: [vuetify] },
    attachTo: document.body,
  })
  const labels = () => menu.findAll('.sidebar-entry').map((entry) => entry.text())
  expect(labels()).toEqual(['Tasks', 'Safety'])

  const [tasks, safety] = menu.findAll<HTMLElement>('.sidebar-entry')
  const started = vi.fn()
  events.on('state-change-start', started)
  expect(tasks!.attributes('href')).toBe('#/tasks')
  const opensTab = new MouseEvent('click', { ctrlKey: true, cancelable: true })
  // `dispatchEvent` gives false once a handler prevents the default, so true leaves the Ctrl click
  // to the browser.
  expect(tasks!.element.dispatchEvent(opensTab)).toBe(true)
  await tasks!.trigger('click')
  await vi.waitFor(() => expect(useState().name).toBe('tasks'))
  // Counts from before the Ctrl click, so that one started no transition either.
  expect(started).toHaveBeenCalledOnce()
  await nextTick()
  expect(tasks!.attributes('aria-current')).toBe('page')

  safety!.element.focus()
  const press = async (...keys: string[]) => {
    for (const key of keys) {
      document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
      await nextTick()
    }
    return document.activeElement!.textContent
  }
  expect(await press('ArrowRight', 'ArrowDown')).toBe('Drills')
  expect(await press('ArrowLeft')).toBe('Safety')
  // ArrowLeft closes the branch; with Drills gone, ArrowDown has nowhere further to go and stays
  // on the last entry.
  expect(await press('ArrowLeft', 'ArrowDown')).toBe('Safety')
  expect(await press('Home')).toBe('Tasks')
  menu.unmount()
})
