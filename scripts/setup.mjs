import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))
const windows = process.platform === 'win32'
// The build reads the record types, which import each other without file extensions.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true'

/** Runs a command in the project's folder, shown as it goes; answers whether it succeeded. */
export function run(command, parameters, env = {}) {
  const { status, error } = spawnSync(command, parameters, {
    cwd: root,
    stdio: 'inherit',
    shell: windows,
    env: { ...process.env, ...env },
  })
  if (error) console.error(error.message)
  return status === 0
}

export function mustRun(command, parameters, env) {
  if (!run(command, parameters, env)) {
    console.error(`Failed: ${command} ${parameters.join(' ')}`)
    process.exit(1)
  }
}

/** Installs the packages when the lock file is not what was installed last. */
export function install() {
  const lock = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex')
  const mark = join(root, 'node_modules/.installed')
  if (existsSync(mark) && readFileSync(mark, 'utf8') === lock) return
  mustRun('npm', ['ci', '--no-audit', '--no-fund'])
  writeFileSync(mark, lock)
}

const onPath = (name) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, windows ? `${name}.exe` : name))
    .find((file) => existsSync(file))

const installedChromium = () =>
  process.env.CHROMIUM ??
  ['chromium', 'chromium-browser', 'google-chrome', 'chrome'].map(onPath).find(Boolean)

/** The browser for the tests: on the PATH, or installed now. */
export function findChromium() {
  const found = installedChromium()
  if (found) return found
  console.log('No Chromium on the PATH: installing one.')
  const system = process.getuid?.() === 0 && onPath('apt-get')
  if (system && run('apt-get', ['update', '-qq']) && run('apt-get', ['install', '-y', '-qq', 'chromium']))
    return installedChromium()
  // Playwright's own build is found without a path.
  mustRun('npx', ['playwright', 'install', 'chromium'])
  return ''
}
