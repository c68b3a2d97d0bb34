import type { Plugin } from 'vite'

type Change = (code: string) => string

/** An update of the package that writes the place differently stops the build. */
const replace =
  (place: RegExp | string, by: string): Change =>
  (code) => {
    const changed = code.replace(place, by)
    if (changed === code) throw new Error(`There is no ${place}: see scripts/vite-unused.ts`)
    return changed
  }

const dateImport = /import \{ createDate, DateAdapterSymbol, DateOptionsSymbol \} from "[^"]+";/
/** Ways to the server that only browsers too old for this client take, and sharing a connection among tabs. */
const oldTransports =
  /^( +)function (share|_(?:jsonp|executeSSE|supportSSE|buildSSEUrl|ieXDR|configureXDR|ieStreaming|configureIE|local|pushLocal|intraPush|localMessage|pushIE|pushJsonp))\(.*\{\n[^]*?\n\1\}$/gm

/** Code of packages that loads with the first page though nothing there runs it, and what takes its place. */
const unused: Record<string, Change[]> = {
  // `ui/theme/kitWords.ts` finds the kit's texts.
  'vuetify/lib/locale/adapters/vuetify.js': [() => 'export const createVuetifyAdapter = undefined'],
  // `ui/theme/vuetify.ts` switches ripples off.
  'vuetify/lib/directives/ripple/index.js': [() => 'export const Ripple = {}; export default Ripple'],
  // `ui/theme/icons.ts` has other icons.
  'vuetify/lib/iconsets/mdi.js': [() => 'export const aliases = {}, mdi = {}'],
  'vuetify/lib/icons.js': [replace(/^ +'?vuetify(-\w+)?'?: .*$/gm, '')],
  // The calendar's arithmetic comes with the first date picker, which completes the options itself.
  'vuetify/lib/framework.js': [
    replace(
      dateImport,
      `const DateAdapterSymbol = Symbol.for('vuetify:date-adapter'), DateOptionsSymbol = Symbol.for('vuetify:date-options');
      const createDate = (options) => ({ options: options ?? {}, instance: {} });`,
    ),
  ],
  'vuetify/lib/composables/date/date.js': [
    replace(
      'const options = inject(DateOptionsSymbol);',
      'const options = createDate(inject(DateOptionsSymbol), useLocale()).options;',
    ),
  ],
  '@uirouter/core/lib-esm/common/trace.js': [
    () =>
      'export const trace = new Proxy({}, { get: () => () => {} }); export const Trace = Object; export const Category = {}',
  ],
  '@uirouter/core/lib-esm/vanilla/plugins.js': [
    replace(/= locationPluginFactory/g, '= /* @__PURE__ */ locationPluginFactory'),
  ],
  'atmosphere.js/lib/atmosphere.js': [
    replace(oldTransports, 'function $2() {}'),
    replace(/_canLog\('\w+'\)/g, 'false'),
  ],
}

/** Leaves these parts out of a build. */
export function unusedPlugin(): Plugin {
  return {
    name: 'tulan-unused',
    apply: 'build',
    enforce: 'pre',
    transform: {
      filter: { id: Object.keys(unused).map((file) => new RegExp(`/node_modules/${file}`)) },
      handler(code, id) {
        const file = id.split('?')[0]!.split('/node_modules/').at(-1)!
        return { code: unused[file]!.reduce((changed, change) => change(changed), code), map: null }
      },
    },
    // The package doesn't say that its files only define things.
    config: () => ({
      build: {
        rolldownOptions: {
          treeshake: {
            moduleSideEffects: [{ test: /\/node_modules\/@uirouter\/core\//, sideEffects: false }],
          },
        },
      },
    }),
  }
}
