import { loadFile } from '@/ui/loadFile'

type AnyFunction = (...args: never[]) => unknown

/**
 * Stands in for an exported function whose file is loaded at the first call.
 *
 * @example
 * resolve: { analysis: lazy(() => import('./analysis'), 'readAnalysis') }
 */
export function lazy<Name extends string, Exports extends Record<Name, AnyFunction>>(
  load: () => Promise<Exports>,
  name: Name,
): (...args: Parameters<Exports[Name]>) => Promise<Awaited<ReturnType<Exports[Name]>>> {
  return async (...args): Promise<Awaited<ReturnType<Exports[Name]>>> => {
    const exports = await loadFile(load)
    return (await exports[name](...args)) as Awaited<ReturnType<Exports[Name]>>
  }
}
