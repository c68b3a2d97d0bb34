/*
 * Compiles the catalogue's request patterns into regular expressions once, on import, and looks up
 * request keys in them; the first match wins.
 */
import { requestPatterns } from '@/catalog/requestPatterns'
import type { ServiceDef } from '@/core/http/types'

const placeholders: Record<string, string> = {
  '<id>': '.{24}',
  '<any>': '.*',
  '<some>': '.+',
  '<word>': '\\w+',
}

/**
 * Dots and question marks are escaped before the placeholders are filled in, or the dot in ".{24}"
 * would become a literal one. "PUT|POST:/x" becomes "(PUT|POST):/x", so that the path belongs to
 * both methods.
 */
const toRegExpSource = (request: string): string =>
  request
    .replace(/[.?]/g, '\\$&')
    .replace(/^\w+\|\w+/, '($&)')
    .replace(/<\w+>/g, (placeholder) => placeholders[placeholder]!)

export const serviceDefs: readonly ServiceDef[] = requestPatterns.map(([name, row]) => {
  const exclusion = row.except ? `(?!${toRegExpSource(row.except)}$)` : ''
  const requests = [row.request].flat().map(toRegExpSource).join('|')
  return {
    name,
    pattern: new RegExp(`^${exclusion}(${requests})$`, row.ignoreCase ? 'is' : 's'),
    pop: !!row.toast,
    dataWaiting: !!row.overlay,
    eventLog: !!row.analytics,
    ...row.buttons,
  }
})

/**
 * Finds how a request is presented to the user; null when no pattern matches it.
 * @example
 * getServiceDef('POST:/tulan/incident')?.name // 'saveIncident'
 */
export const getServiceDef = (key: string): ServiceDef | null =>
  serviceDefs.find((row) => row.pattern.test(key)) ?? null
