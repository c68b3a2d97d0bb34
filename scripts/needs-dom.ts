/*
 * Decides from the source text alone whether a test needs a DOM, by following its imports until
 * one file uses the browser. Patterns do the reading, so only addresses in single quotes are seen.
 */
import { readFileSync, statSync } from 'node:fs'
import { dirname, join } from 'node:path'

const browserUse =
  /\b(window|document|location|navigator|history|localStorage|sessionStorage)\??\.\w|\b(localStorage|sessionStorage|DOMParser|XMLHttpRequest|FileReader|HTML\w*Element)\b|import\.meta\.glob|'(vuetify[^']*|dompurify|@vue\/test-utils|[^']*\.vue)'/
const valueImport = /(?:\bfrom|\bimport|\bmock)\s*\(?\s*'((?:@\/|\.)[^']+)'/g
/**
 * Removed before the search, as comments and type imports load nothing when the test runs.
 */
const withoutEffect = /\/\*[\s\S]*?\*\/|^\s*\/\/.*|^(import|export) type\s+[{\w*][^'=]*\bfrom '[^']+'/gm

const isFile = (file: string) => statSync(file, { throwIfNoEntry: false })?.isFile()

/**
 * Tells whether a test, or anything that it imports, touches the browser. The others run without a DOM.
 *
 * @example
 * domFinder('src')('src/ui/fold.test.ts') // false
 */
export function domFinder(source: string): (test: string) => boolean {
  // Holds a file's own use of the browser, not that of its imports, so these must still be
  // followed.
  const known = new Map<string, { usesBrowser: boolean; imports: string[] }>()

  function read(file: string) {
    const code = readFileSync(file, 'utf8').replace(withoutEffect, '')
    const imports = [...code.matchAll(valueImport)].flatMap(([, address = '']) => {
      const path = address.startsWith('@/') ? join(source, address.slice(2)) : join(dirname(file), address)
      return [path, `${path}.ts`, join(path, 'index.ts')].find(isFile) ?? []
    })
    const found = { usesBrowser: browserUse.test(code), imports }
    known.set(file, found)
    return found
  }

  return (test) => {
    const reached = new Set([test])
    // A Set's loop also reaches members added on the way, and adds none twice, so circular imports
    // come to an end.
    for (const file of reached) {
      const { usesBrowser, imports } = known.get(file) ?? read(file)
      if (usesBrowser) return true
      for (const next of imports) reached.add(next)
    }
    return false
  }
}
