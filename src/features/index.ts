import type { Module, ModulesByPath } from '@/framework/declaration/defineModule'

/** The declarations of all features, found by their file name. */
export const modules: ModulesByPath = import.meta.glob<Module>('./**/module.ts', {
  eager: true,
  import: 'default',
})
