/*
 * Sets up Vite's development server and the build of several HTML pages. Settings from the
 * environment become a list of domains, which goes to the page head plugin together with the
 * command and the phone flag. The mode "phone" also adds a page and a plugin. While developing,
 * short page addresses are rewritten to their HTML files, and server calls are proxied to the demo
 * server.
 */
import { fileURLToPath } from 'node:url'
import { defineConfig, loadEnv, type Plugin } from 'vite'
import vue from '@vitejs/plugin-vue'
import vuetify from 'vite-plugin-vuetify'
import { componentsPlugin } from './scripts/vite-components.ts'
import { entityRegistryPlugin } from './scripts/vite-entity-registry.ts'
import { chunksPlugin } from './scripts/vite-chunks.ts'
import { compressPlugin } from './scripts/vite-compress.ts'
import { stylesPlugin } from './scripts/vite-styles.ts'
import { mapsPlugin } from './scripts/vite-maps.ts'
import { pageTablesPlugin } from './scripts/vite-page-tables.ts'
import { phonePlugin } from './scripts/vite-phone.ts'
import { textsPlugin } from './scripts/vite-texts.ts'
import { workerPlugin } from './scripts/vite-worker.ts'
import { originsOf, pageHead } from './scripts/page-head.ts'

/**
 * Resolves against this file's own address, so the result doesn't depend on the folder Vite is
 * started from.
 */
const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))
/**
 * Each name is both an address and the name of an HTML file beside this one, so the two must stay
 * equal.
 */
const pages = ['server-picker', 'login', 'main', 'tokened']
const pushTokenServices = [
  'https://firebaseinstallations.googleapis.com',
  'https://fcmregistrations.googleapis.com',
]

/** `/login` serves `login.html`; `/` leads to the main page. */
const pageAddresses: Plugin = {
  name: 'tulan-pages',
  // Added directly, not in a returned function, this runs before Vite's own middlewares, which
  // therefore see the rewritten address.
  configureServer(server) {
    server.middlewares.use((request, response, next) => {
      const [address = '', query] = (request.url ?? '').split('?')
      // The browser then asks for `/main`, which the rewriting below handles. The response is
      // finished here, so `next` must not be called.
      if (address === '/') {
        response.writeHead(302, { Location: '/main' })
        response.end()
        return
      }
      // `/login?a=1` becomes `/login.html?a=1`. `/src/main.ts` isn't in the list once its first
      // slash is cut, and passes unchanged.
      if (pages.includes(address.slice(1))) request.url = `${address}.html${query ? `?${query}` : ''}`
      next()
    })
  },
}

export default defineConfig(({ mode, command }) => {
  const server = process.env.DEMO_SERVER ?? 'http://localhost:8090'
  // Without a prefix argument, `loadEnv` returns only variables that start with `VITE_`. A service
  // that isn't set is undefined below.
  const { VITE_SERVER_DOMAINS = '', ...services } = loadEnv(mode, path('.'))
  const isPhone = mode === 'phone'
  const origins = originsOf(
    ...(services.VITE_FIREBASE_PROJECT_ID ? pushTokenServices : []),
    services.VITE_MAP_TILES,
    services.VITE_ADDRESS_SEARCH,
    services.VITE_HELP_VIDEO_HOST,
    services.VITE_HELP_VIDEO_PRIVACY_HOST,
    services.VITE_YOUTUBE_PLAYER,
    services.VITE_YOUTUBE_PRIVACY_PLAYER,
    services.VITE_VIMEO_PLAYER,
    services.VITE_ONBOARDING_VIDEO,
    services.VITE_GLOBAL_ONBOARDING_VIDEO,
    services.VITE_VIDEO_HOST_FILES,
    services.VITE_VIDEO_HOST_UPLOADS,
    services.VITE_KPI_REPORT_HOST && `https://${services.VITE_KPI_REPORT_HOST}`,
  )
  const domains = `${VITE_SERVER_DOMAINS} ${origins} ${isPhone ? services.VITE_PHONE_SERVERS : ''}`
  // The web build gets `login`, `main` and `tokened`; the phone build gets `server-picker` too.
  // The development server answers to all four in either mode.
  const built = pages.filter((page) => isPhone || page !== 'server-picker')
  return {
    base: './',
    // Neither our components nor the kit's use the Options API.
    define: { __VUE_OPTIONS_API__: false },
    cacheDir: '.cache/vite',
    resolve: { alias: { '@': path('src') } },
    plugins: [
      vue(),
      componentsPlugin(),
      vuetify({ autoImport: true }),
      textsPlugin(path('src')),
      entityRegistryPlugin(),
      mapsPlugin(),
      stylesPlugin(path('.')),
      chunksPlugin(),
      pageTablesPlugin(),
      isPhone && phonePlugin(process.env.PHONE_SHELL),
      workerPlugin(),
      process.env.COMPRESS === 'true' && compressPlugin(),
      pageAddresses,
      pageHead(domains, command === 'serve', isPhone),
    ],
    // Found by the first page that shows them otherwise, which then loads anew.
    optimizeDeps: {
      include: ['vuetify/components/*', 'fflate', 'pdfmake/build/pdfmake', 'write-excel-file/universal'],
    },
    server: {
      // Builds of the tests, which would load the open pages anew.
      watch: { ignored: ['**/.cache/**'] },
      proxy: {
        '/rest': { target: server },
        '/wsatmosphere': { target: server, ws: true },
        '/httpatmosphere': { target: server },
      },
    },
    build: {
      target: 'es2022',
      reportCompressedSize: false,
      // The charts' library, which loads with the first chart.
      chunkSizeWarningLimit: 700,
      rolldownOptions: {
        checks: { bundlerTimings: false },
        // The package doesn't say that its files only define things.
        treeshake: {
          moduleSideEffects: [{ test: /\/node_modules\/@uirouter\/core\//, sideEffects: false }],
        },
        input: Object.fromEntries(built.map((page) => [page, path(`${page}.html`)])),
      },
    },
  }
})
