import { readFileSync } from 'node:fs'
import { compileScript, parse } from 'vue/compiler-sfc'

/**
 * The props that a component declares, each with whether it must be given.
 *
 * @example
 * propsOf('src/features/organisation/zone/ZonePage.vue') // Map { 'zone' => true, 'isNew' => false }
 */
export function propsOf(file: string): Map<string, boolean> {
  const { descriptor } = parse(readFileSync(file, 'utf8'), { filename: file, sourceMap: false })
  if (!descriptor.scriptSetup?.content.includes('defineProps')) return new Map()
  const { content } = compileScript(descriptor, { id: file, sourceMap: false })
  const props = content.matchAll(/^ {4}(\w+): \{ type: .*, required: (true|false)/gm)
  return new Map([...props].map(([, name, required]) => [name!, required === 'true']))
}
