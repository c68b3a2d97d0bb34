import type { Component } from 'vue'
import { lazyPart } from '@/core/lazyPart'

const loaded = new Map<() => Promise<Component>, Component>()

/** A component, or one that is loaded when it is first drawn. */
export function loadable(component: Component | (() => Promise<Component>)): Component {
  if (typeof component !== 'function') return component
  const load = component as () => Promise<Component>
  const known = loaded.get(load) ?? lazyPart(load)
  loaded.set(load, known)
  return known
}
