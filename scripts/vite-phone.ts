import { join } from 'node:path'
import { build, type Plugin, type ResolvedConfig, type Rolldown } from 'vite'

const launchPage = `<!doctype html>
<meta charset="utf-8" />
<style>html { background: #f6f7f9 }</style>
<script src="/start/launch.js"></script>
`

/** Turns the build into the phone app's web folder: the bridge runs first on every page. */
export function phonePlugin(shell = 'capacitor'): Plugin {
  let config: ResolvedConfig

  async function scriptOf(entry: string): Promise<string> {
    const { output } = (await build({
      configFile: false,
      root: config.root,
      mode: config.mode,
      logLevel: 'warn',
      publicDir: false,
      resolve: { alias: { '@': join(config.root, 'src') } },
      build: {
        target: config.build.target,
        write: false,
        modulePreload: false,
        rolldownOptions: {
          input: join(config.root, `src/shell/device-bridge/entries/${entry}.ts`),
          output: { format: 'iife' },
          // Only the preloading of chunks reads it, and this script has none.
          checks: { emptyImportMeta: false },
        },
      },
    })) as Rolldown.RolldownOutput
    return output[0].code
  }

  return {
    name: 'tulan-phone',
    apply: 'build',
    configResolved: (resolved) => void (config = resolved),
    // A plain script runs before the pages' modules, wherever it stands.
    transformIndexHtml: () => [
      { tag: 'script', attrs: { src: './start/device-bridge.js' }, injectTo: 'head' },
    ],
    async generateBundle() {
      const files = {
        'start/device-bridge.js': await scriptOf(shell),
        'start/launch.js': await scriptOf('launch'),
        'index.html': launchPage,
      }
      for (const [fileName, source] of Object.entries(files))
        this.emitFile({ type: 'asset', fileName, source })
    },
  }
}
