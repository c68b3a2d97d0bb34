import { spawn, spawnSync } from 'node:child_process'
import { existsSync, lstatSync, mkdirSync, mkdtempSync, readFileSync, rmSync, unlinkSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'

export const root = fileURLToPath(new URL('..', import.meta.url))
const windows = process.platform === 'win32'
// The build reads the record types, which import each other without file extensions.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true'

/** Ends the command with one line that says what is wrong with how it was called. */
export function refuse(message) {
  console.error(message)
  process.exit(1)
}

/** Like `parseArgs`, for the command's own line. What it doesn't know is refused, with the options that exist. */
export function readCommandLine(config) {
  try {
    return parseArgs(config)
  } catch ({ message }) {
    const names = Object.entries(config.options ?? {}).map(
      ([name, { type }]) => `--${name}${type === 'string' ? ' <value>' : ''}`,
    )
    return refuse(`${message.split('. ')[0]}. Options: ${names.join(', ') || 'none'}`)
  }
}

/** A whole number that a command was given as text; any other text is refused. */
export function readNumber(name, text, { from = 0, to = 1_000_000 } = {}) {
  const number = /^\d+$/.test(text) ? Number(text) : NaN
  if (number >= from && number <= to) return number
  return refuse(`${name} takes a whole number from ${from} to ${to}, not "${text}".`)
}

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

/** Runs a command beside others; its output is held back so that theirs don't mix. */
export function runCaptured(command, parameters, env = {}) {
  const start = Date.now()
  const child = spawn(command, parameters, {
    cwd: root,
    stdio: ['ignore', 'pipe', 'pipe'],
    shell: windows,
    env: { ...process.env, ...env },
  })
  let output = ''
  for (const stream of [child.stdout, child.stderr])
    stream.setEncoding('utf8').on('data', (text) => (output += text))
  child.on('error', (error) => (output += error.message))
  return new Promise((resolve) =>
    child.on('close', (status) =>
      resolve({ ok: status === 0, output, seconds: Math.round((Date.now() - start) / 1000) }),
    ),
  )
}

/** A folder in `.cache/` that belongs to this run alone and goes with it. */
export function runFolder() {
  mkdirSync(join(root, '.cache/runs'), { recursive: true })
  const folder = mkdtempSync(join(root, '.cache/runs/run-'))
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }))
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1))
  return folder
}

/** The parameters of `npx` that build the client into a folder. */
export const buildInto = (folder) => [
  'vite',
  'build',
  '--bypass-lock',
  '--logLevel=warn',
  `--outDir=${folder}`,
  '--emptyOutDir',
]

const readJson = (file) => JSON.parse(readFileSync(join(root, file), 'utf8'))

function isInstalled([folder, { version, optional }]) {
  if (!folder) return true
  const file = join(folder, 'package.json')
  return existsSync(join(root, file)) ? readJson(file).version === version : optional
}

/** Installs the packages unless all of the lock file are there in their versions. */
export function install() {
  if (Object.entries(readJson('package-lock.json').packages).every(isInstalled)) return
  const packages = join(root, 'node_modules')
  // Installing through a link would empty the packages of another working tree.
  if (lstatSync(packages, { throwIfNoEntry: false })?.isSymbolicLink()) unlinkSync(packages)
  mustRun('npm', ['ci', '--no-audit', '--no-fund'])
}

const onPath = (name) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, windows ? `${name}.exe` : name))
    .find((file) => existsSync(file))

// The headless shell comes first: it opens a page in half the time of the whole browser.
const browsers = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome']
const installedChromium = () => process.env.CHROMIUM ?? browsers.map(onPath).find(Boolean)

/** The browser for the tests: on the PATH, or installed now. */
export function findChromium() {
  const found = installedChromium()
  if (found) return found
  console.log('No Chromium on the PATH: installing one.')
  const system = process.getuid?.() === 0 && onPath('apt-get')
  const apt = (...parameters) => run('apt-get', ['-y', '-qq', ...parameters])
  if (system && apt('update') && browsers.slice(0, 2).some((name) => apt('install', name)))
    return installedChromium()
  // Playwright's own build is found without a path.
  mustRun('npx', ['playwright', 'install', 'chromium'])
  return ''
}

/** Hands the command's line to a TypeScript file. */
export function runScript(script, parameters = [], env = {}) {
  const all = ['--import', 'tsx', script, ...parameters, ...process.argv.slice(2)]
  process.exitCode = run('node', all, env) ? 0 : 1
}

/** Runs a script that calls `openSession`. */
export function runWithBrowser(script, env) {
  install()
  runScript(script, [], { CHROMIUM: findChromium(), RUN_FOLDER: runFolder(), ...env })
}
