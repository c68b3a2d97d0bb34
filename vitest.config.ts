import { readdirSync } from 'node:fs'
import { join, sep } from 'node:path'
import { defineConfig } from 'vitest/config'
import vue from '@vitejs/plugin-vue'
import vuetify from 'vite-plugin-vuetify'
import { componentsPlugin } from './scripts/vite-components.ts'
import { domFinder } from './scripts/needs-dom.ts'

// Threads take their time zone from the process.
process.env.TZ = 'Europe/Istanbul'

const source = join(import.meta.dirname, 'src')
const needsDom = domFinder(source)
const domTests = readdirSync(source, { recursive: true, encoding: 'utf8' })
  .filter((name) => name.endsWith('.test.ts') && needsDom(join(source, name)))
  .map((name) => `src/${name.split(sep).join('/')}`)

export default defineConfig({
  cacheDir: '.cache/vite',
  resolve: { alias: { '@': source } },
  plugins: [vue(), componentsPlugin(), vuetify({ autoImport: true })],
  // `node_modules` may be a link to another working tree's.
  server: { fs: { strict: false } },
  test: {
    pool: 'threads',
    maxWorkers: process.env.TEST_WORKERS,
    // The first import, or the sample data, may take long on a busy machine: for a test as for a hook.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    setupFiles: 'scripts/test-waits.ts',
    expect: { poll: { timeout: 30_000 } },
    server: { deps: { inline: ['vuetify'] } },
    projects: [
      { extends: true, test: { name: 'rules', include: ['src/**/*.test.ts'], exclude: domTests } },
      { extends: true, test: { name: 'dom', include: domTests, environment: 'happy-dom' } },
      // The stand-in's store is a native library, which is safer in a process of its own.
      {
        extends: true,
        test: {
          name: 'node',
          include: ['{demo-server,scripts}/**/*.test.ts'],
          pool: 'forks',
        },
      },
    ],
  },
})
