import type { Plugin, Rolldown } from 'vite'

/** What nearly every list and every record page imports. */
const listFiles = ['src/framework/listScreen.ts', 'src/framework/lists/ListPage.vue']
const recordFiles = [
  'src/framework/recordScreen.ts',
  'src/framework/records/page/RecordPage.vue',
  'src/framework/records/page/RecordSection.vue',
  'src/framework/records/page/CreatedByField.vue',
  'src/framework/records/page/TagsField.vue',
  'src/framework/records/page/UniqueNameField.vue',
  'src/framework/fields/DescriptionField.vue',
  'src/framework/fields/FieldGroup.vue',
  'src/framework/fields/HtmlFormElement.vue',
]

/** What a trainee needs, who opens a link on a phone. */
const traineeFiles = [
  'tokened.html',
  'src/features/training-content/requiredTrainings/RequiredTrainingsPerformer.vue',
]

/** An area offers far more there than the pages take that import it; what they take has pages of its own. */
const isAreaIndex = (id: string) => /\/src\/features\/[^/]+\/index\.ts$/.test(id)

/** The modules that these files load, at once or also later. */
function modulesOf(graph: Rolldown.PluginContext, files: string[], withLazy = false): Set<string> {
  const reached = new Set(files)
  for (const id of reached) {
    const { importedIds = [], dynamicallyImportedIds = [] } = graph.getModuleInfo(id) ?? {}
    for (const next of [...importedIds, ...(withLazy && !isAreaIndex(id) ? dynamicallyImportedIds : [])])
      reached.add(next)
  }
  return reached
}

/**
 * Keeps the code that pages share in a few files. Left alone, the bundler makes one file for each set of pages
 * that import a module, so every new feature would split the shared code further.
 */
export function chunksPlugin(): Plugin {
  let project = ''
  let loaded: Record<'login' | 'main' | 'trainee' | 'smallPages' | 'list' | 'record', Set<string>>
  const isLogin = (id: string) => loaded.login.has(id)
  const isMain = (id: string) => loaded.main.has(id)
  const isList = (id: string) => loaded.list.has(id)
  const isRecord = (id: string) => loaded.record.has(id)
  const isOfSmallPage = (id: string) => loaded.smallPages.has(id)
  const isScreenOnly = (id: string) => !isMain(id) && !isOfSmallPage(id)
  const isEntry = (id: string) => /\.html$|\/shell\/[^/]+\/start\.ts$/.test(id)

  // The first group that fits takes a module, and imports only from the groups before it. The tag leaves out
  // what an index file of a package names and no page needs at its start.
  const tags = ['$initial' as const]
  const groups: Rolldown.CodeSplittingGroup[] = [
    { name: 'base', tags, test: (id) => isLogin(id) && (isMain(id) || isList(id)) },
    { name: 'trainee', tags, test: (id) => isMain(id) && loaded.trainee.has(id) },
    { name: 'common', tags, test: (id) => isMain(id) && isOfSmallPage(id) },
    { name: 'frame', tags, test: (id) => isMain(id) && !isEntry(id) },
    { name: 'controls', tags, test: (id) => isLogin(id) && id.includes('/node_modules/') },
    { name: 'list', test: (id) => isScreenOnly(id) && isList(id) },
    { name: 'record', test: (id) => isScreenOnly(id) && isRecord(id) },
  ]

  return {
    name: 'tulan-chunks',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          preserveEntrySignatures: false,
          output: { codeSplitting: { includeDependenciesRecursively: false, groups } },
        },
      },
    }),
    configResolved: ({ root }) => void (project = root),
    buildEnd() {
      const of = (files: string[], withLazy?: boolean) =>
        modulesOf(
          this,
          files.map((file) => `${project}/${file}`),
          withLazy,
        )
      loaded = {
        login: of(['login.html']),
        main: of(['main.html']),
        trainee: of(traineeFiles),
        smallPages: of(['login.html', 'server-picker.html', 'tokened.html'], true),
        list: of(listFiles),
        record: of(recordFiles),
      }
    },
  }
}
