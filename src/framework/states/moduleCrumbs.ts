/*
 * Builds the handlers that fill the breadcrumb trail when a module's pages open. `moduleStates`
 * attaches them as `onEnter`, so they work on settled values, not promises. It passes in `names`
 * while that object may still be empty and fills it afterwards, so a handler has to read a name
 * when it runs; taken out earlier, it would be undefined.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import type { SettledValues } from '@/framework/router/stateDef'
import type { EnrichedModule } from '../modules/definition'
import { recordName } from '../modules/names'
import { parentOf } from './recordParents'
import type { StateKind, StateNames } from './moduleStates'

type Enter = (values: SettledValues) => void

/** What each page adds to the trail when it opens. */
export function moduleCrumbs(
  { primaryEntity: entity, ui }: EnrichedModule,
  names: StateNames,
): Record<StateKind, Enter> {
  const { multipleName, new: newName, import: importName } = ui.translations

  const newRecord: Enter = (values) => {
    const parent = parentOf(entity)
    if (parent) {
      // The key depends on the module: for a record made under an employee it is `employee`, and
      // the crumb's parameter is `employeeId`.
      const record = Reflect.get(values, parent.name) as SettledValues['record']
      breadcrumbService
        .addCompanyRefItem(record, multipleName, names.companyList)
        .addCustomItem(newName, names.new, { [parent.idParam]: record._id })
    } else if (entity.stateParent === 'managing-entity')
      breadcrumbService.addRootItem(multipleName, names.list).addCustomItem(newName, names.new)
    else
      breadcrumbService
        .addCompanyList(values.company, multipleName, names.companyList)
        .addCustomItem(newName, names.new, { companyId: values.company._id })
  }

  return {
    list: () => breadcrumbService.addRootItem(multipleName, names.list),
    companyList: ({ company }) => breadcrumbService.addCompanyList(company, multipleName, names.companyList),
    edit({ record }) {
      const trail = breadcrumbService.addRootItem(multipleName, names.list)
      // A record with neither name nor title goes by the name of its type.
      const name = record.name || record.title || ui.translations.name
      // The copy carries the fallback name into the crumb and leaves the record as it was.
      if (entity.isCompanyRelated)
        trail.addCompanyRefItem({ ...record, name }, multipleName, names.companyList)
      else trail.addCustomItem(name, names.edit, { [`${recordName(entity)}Id`]: record._id })
    },
    new: newRecord,
    import: () => breadcrumbService.addRootItem(importName, names.import),
    companyImport: ({ company }) =>
      breadcrumbService
        .addCompanyList(company, multipleName, names.companyList)
        .addCustomItem(importName, names.companyImport),
  }
}
