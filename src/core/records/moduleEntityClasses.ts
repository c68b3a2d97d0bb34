const classes = new Map<string, string[]>()
const primaries = new Map<string, string>()

/** The record classes that each feature module owns, and the one that it is about. */
export const moduleEntityClasses = {
  /** The module is about the first class, unless `primary` names another. */
  register(moduleId: string, owned: string | string[] = [], primary?: string): void {
    const list = [owned].flat()
    const main = list.length ? (primary ?? list[0]!) : undefined
    classes.set(moduleId, list)
    if (main) primaries.set(moduleId, main)
    else primaries.delete(moduleId)
  },

  getEntityClasses: (moduleId: string): string[] => classes.get(moduleId) ?? [],
  getPrimaryEntity: (moduleId: string): string | null => primaries.get(moduleId) ?? null,
  getAllEntityClasses: (): ReadonlyMap<string, string[]> => classes,
  getAllPrimaryEntities: (): ReadonlyMap<string, string> => primaries,
  hasEntities: (moduleId: string): boolean => moduleEntityClasses.getEntityClasses(moduleId).length > 0,
}
