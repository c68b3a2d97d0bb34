import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

/** The texts of the code and data files below some folders, without tests and translations. */
export const readSources = (...folders: string[]): string[] =>
  folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.(ts|js|vue|html|json)$/.test(name) && !/\.(test|d)\.ts$|\btexts[\\/]/.test(name))
      .map((name) => readFileSync(join(folder, name), 'utf8')),
  )

const matches = (texts: string[], pattern: RegExp) =>
  new Set(texts.flatMap((text) => text.match(pattern) ?? []))

/**
 * Tells whether some code may use a class: it names the class, or it builds names from the class's beginning
 * and names the rest somewhere.
 *
 * @example
 * classFinder(['`rounded-${size}`', '<v-card rounded="lg">'])('rounded-lg') // true
 */
export function classFinder(sources: string[]): (name: string) => boolean {
  const words = matches(sources, /[a-z\d][\w-]*/gi)
  const built = matches(sources, /(?<![\w-])[a-z][\w-]*-(?=\$\{|['"] \+)/g)
  // The kit's grid turns `order-md="2"` into `order-md-2`.
  const gridProps = [...words].filter((word) => /^(order|align|justify)[\w-]*-(sm|md|lg|xx?l)$/.test(word))
  const prefixes = [...built, ...gridProps.map((word) => `${word}-`)]
  return (name) =>
    words.has(name) ||
    prefixes.some((prefix) => name.startsWith(prefix) && words.has(name.slice(prefix.length)))
}

/** The icons that some code names. In a file that builds icon names, each quoted word may be one. */
export function iconNames(sources: string[]): Set<string> {
  const building = sources.filter((text) => /\bfa-(\$\{|['"] \+)/.test(text))
  const endings = matches(building, /(?<=')[a-z\d-]+(?=')/g)
  return new Set([...matches(sources, /\bfa(-[a-z\d]+)+/g), ...[...endings].map((ending) => `fa-${ending}`)])
}
