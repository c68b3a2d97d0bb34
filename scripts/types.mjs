// Type-checks everything, or some folders: then other files are read as far as these need their types.
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join, relative, sep } from 'node:path'
import { mistakesIn } from './mistakes.ts'
import { isInScope } from './scope.mjs'
import { root } from './setup.mjs'

// The very packages that vue-tsc runs on.
const require = createRequire(import.meta.resolve('vue-tsc'))
const ts = require('typescript')
const vue = require('@vue/language-core')
const { proxyCreateProgram } = require('@volar/typescript/lib/node/proxyCreateProgram')

const scope = process.argv.slice(2)
const slashed = (path) => path.split(sep).join('/')
const nameOf = (file) => slashed(relative(root, file))
const isChecked = (file) => !scope.length || isInScope(nameOf(file), scope)
const read = (file) => readFileSync(file, 'utf8')

const configFile = slashed(join(root, 'tsconfig.json'))
const { options, fileNames } = ts.parseJsonConfigFileContent(
  ts.readConfigFile(configFile, ts.sys.readFile).config,
  ts.sys,
  root,
  { allowNonTsExtensions: true },
  configFile,
  undefined,
  [{ extension: 'vue', isMixedContent: true, scriptKind: ts.ScriptKind.Deferred }],
)
const checked = fileNames.filter(isChecked)
if (!checked.length) process.exit()

/** Files that add to the types of others. The kit adds its components to all templates. */
const addsTypes = (file) =>
  file.endsWith('.d.ts') || /^declare (module|global)\b|\bcreateVuetify\(/m.test(read(file))
const additions = fileNames.filter((file) => !/\.(test|spec)\.ts$/.test(file) && addsTypes(file))

/** The entries of the other areas that the checked files use: what these offer keeps its props. */
const usedEntries = new Set(
  checked.flatMap((file) =>
    [...read(file).matchAll(/'(?:@\/features|(?:\.\.\/)*\.\.)\/([\w-]+)(?:\/index)?'/g)].map(
      ([, area]) => `src/features/${area}/index.ts`,
    ),
  ),
)

/** Declarations reach every page through lazy imports, which are not followed outside the scope. */
const isSkipped = (literal, file) =>
  literal.text.endsWith('.vue') &&
  ts.isCallExpression(literal.parent) &&
  !isChecked(file) &&
  !usedEntries.has(nameOf(file))

const skipped = {
  resolvedModule: { resolvedFileName: slashed(join(root, 'scripts/skipped-page.d.ts')), extension: '.d.ts' },
}

function createProgram(settings) {
  const { host } = settings
  const resolveAll = host.resolveModuleNameLiterals
  host.resolveModuleNameLiterals = (literals, file, ...rest) =>
    resolveAll(literals, file, ...rest).map((found, index) =>
      isSkipped(literals[index], file) ? skipped : found,
    )
  const program = ts.createProgram(settings)
  const { getSemanticDiagnostics } = program
  program.getSemanticDiagnostics = (file, ...rest) => [
    ...getSemanticDiagnostics(file, ...rest),
    ...mistakesIn(ts, program.getTypeChecker(), file),
  ]
  return program
}

const host = ts.createCompilerHost(options)
host.jsDocParsingMode = ts.JSDocParsingMode.ParseForTypeErrors
const { vueOptions } = vue.createParsedCommandLine(ts, ts.sys, configFile)
const program = proxyCreateProgram(ts, createProgram, () => [
  vue.createVueLanguagePlugin(ts, options, vueOptions, (id) => id),
])({ rootNames: [...new Set([...checked, ...additions])], options, host })

const faults = [
  ...program.getOptionsDiagnostics(),
  ...checked.flatMap((name) => {
    const file = program.getSourceFile(name)
    return [...program.getSyntacticDiagnostics(file), ...program.getSemanticDiagnostics(file)]
  }),
]
const pages = program.getSourceFiles().filter(({ fileName }) => fileName.endsWith('.vue')).length
const memory = Math.round(process.resourceUsage().maxRSS / 1000)
process.stdout.write(ts.formatDiagnostics(faults, host))
console.log(`${checked.length} files checked, ${pages} components read, ${memory} MB`)
process.exitCode = faults.length ? 1 : 0
