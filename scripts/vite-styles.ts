import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Root } from 'postcss'
import type { Plugin } from 'vite'
import { dropUnusedRules, trimIcons, trimTextFont } from './styles/trim.ts'
import { classFinder, iconNames, readSources } from './styles/usedNames.ts'

/** Looks of the kit's components that neither `ui/theme/vuetify.ts` nor a screen chooses. */
const otherLooks = new RegExp(
  `^(${[
    'v-field--variant-(solo|filled|underlined)',
    'v-btn--variant-(elevated|plain)',
    'v-list-item--variant-(?!text)',
    'v-alert--variant-(?!tonal)',
    'v-progress-(linear|circular)(__|--shape-)wavy',
    '(scroll-[xy]|slide-y)-[\\w-]*transition',
  ].join('|')})`,
)

/** Leaves the utility classes, icons and glyphs out of a build that no source names. */
export function stylesPlugin(project: string): Plugin {
  return {
    name: 'tulan-styles',
    apply: 'build',
    config() {
      const kit = join(project, 'node_modules/vuetify/lib')
      const cache = join(project, '.cache/fonts')
      const own = readSources(join(project, 'src'), join(project, 'public'))
      const icons = iconNames([...own, readFileSync(join(kit, 'iconsets/fa.js'), 'utf8')])

      async function Once(root: Root): Promise<void> {
        const file = root.source?.input.file?.replaceAll('\\', '/') ?? ''
        if (file.endsWith('vuetify/lib/styles/utilities.css')) {
          const kitSources = readSources(join(kit, 'components'), join(kit, 'composables'))
          dropUnusedRules(root, classFinder([...own, ...kitSources]))
        } else if (file.includes('/vuetify/lib/')) dropUnusedRules(root, (name) => !otherLooks.test(name))
        if (file.endsWith('ui/theme/base.css')) {
          await trimIcons(root, icons, cache)
          await trimTextFont(root, cache)
        }
      }

      return {
        define: { 'import.meta.env.BUILT_ICONS': JSON.stringify([...icons].toSorted().join(' ')) },
        css: { postcss: { plugins: [{ postcssPlugin: 'tulan-trim', Once }] } },
        // A font inside a style sheet would be loaded by pages that don't need it.
        build: { assetsInlineLimit: (file) => (file.endsWith('.woff2') ? false : undefined) },
      }
    },
  }
}
