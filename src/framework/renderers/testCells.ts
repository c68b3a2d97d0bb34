import { expect } from 'vitest'
import { textOf } from '@/ui/html'
import { type Binding, type KindName, rendererService } from './rendererService'

interface Case {
  row?: object
  binding?: Binding
  /** What it is ordered and found by, where that isn't what is shown. */
  sort?: unknown
  filter?: unknown
  link?: string
}

/** A value, what is shown of it, and what else is special. */
export type Cases = [value: unknown, shown: string, more?: Case][]

/** Compares what a renderer kind shows, sorts by, searches and links with a case. */
export function checkCell(kind: KindName, [value, shown, more = {}]: Cases[number]): void {
  const { row, binding, sort = shown, filter = shown, link } = more
  const render = rendererService.Renderer(kind, binding)
  const cell = render(value, 'display', row)
  const holder = document.createElement('div')
  holder.innerHTML = String(cell)
  const found = {
    shown: textOf(cell),
    sort: render(value, 'sort', row) ?? '',
    filter: render(value, 'filter', row) ?? '',
    link: holder.querySelector('a')?.getAttribute('href') ?? undefined,
  }
  expect(found).toEqual({ shown, sort, filter, link })
}
