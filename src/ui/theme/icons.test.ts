import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { iconClass } from './icons'

test.each([
  ['fa-bell', 'fas fa-bell'],
  ['fa fa-flask', 'fa fa-flask'],
  ['far fa-clock', 'far fa-clock'],
  ['fa-forklift', 'fas fa-truck-ramp-box'],
])('%s', (name, classes) => {
  expect(iconClass(name)).toBe(classes)
  const font = readFileSync('node_modules/@fortawesome/fontawesome-free/css/all.css', 'utf8')
  expect(font).toContain(`.${classes.split(' ')[1]} {`)
})
