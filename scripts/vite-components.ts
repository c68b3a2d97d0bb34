import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const declarations = new URL('../src/framework/components.d.ts', import.meta.url)

/** Where each component of `components.d.ts` is, by its name. */
export function readComponents(): Map<string, string> {
  const entries = readFileSync(declarations, 'utf8').matchAll(/(\w+):\s*typeof import\(\s*'([^']+)'/g)
  return new Map([...entries].map(([, name, path]) => [name!, path!]))
}

const pascalCase = (tag: string) => tag.replace(/(?:^|-)(\w)/g, (_, letter: string) => letter.toUpperCase())

/** Stands in for the kit's own button everywhere. */
const button = '@/ui/elements/PressButton'

/** Replaces the run-time look-ups of a compiled template with imports. Lines keep their numbers. */
export function importComponents(code: string, file: string, components: Map<string, string>): string {
  const imports = new Set<string>()
  const replaced = code.replace(/\b_resolveComponent\("([\w-]+)"\)/g, (lookUp, tag: string) => {
    const name = pascalCase(tag)
    if (name === 'VBtn') {
      imports.add(`import __autoVBtn from '${button}';`)
      return '__autoVBtn'
    }
    if (!components.has(name)) return lookUp
    // An import that is not written would get round the check of the layers.
    if (/\/src\/(framework|offline|core|ui)\//.test(file)) throw new Error(`<${tag}> needs an import here`)
    imports.add(`import __auto${name} from '${components.get(name)}';`)
    return `__auto${name}`
  })
  return [...imports].join('') + replaced
}

/** Lets features use the everyday components without importing them. Goes between the plugins of Vue and the kit. */
export function componentsPlugin(): Plugin {
  const components = readComponents()
  return {
    name: 'tulan-components',
    transform: {
      filter: { id: /\.vue($|\?vue&type=(script|template))/, code: '_resolveComponent(' },
      handler: (code, id) => ({ code: importComponents(code, id, components), map: null }),
    },
  }
}
