/*
 * Adds one more level to the sample chart by creating a unit under an existing region and moving
 * the region's metal and automotive companies into it. The region is then stored again with the
 * new unit first and its remaining children after it.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { companyId } from '../../seed/companies.ts'
import { userRef } from '../../seed/accounts.ts'
import { at } from '../../seed/random.ts'

export default defineArea({
  seeds: {
    chart: {
      fill({ samples, sites: [provider], store }) {
        // The region has to be seeded before this fill runs; otherwise `region` is undefined and
        // reading its children throws.
        const region = store.all('organizational-unit').find(({ name }) => name === 'Marmara Bölgesi')!
        const children = region.childrenRefs as Reference[]
        const isLocal = ({ _id }: Reference) => [companyId('metal'), companyId('automotive')].includes(_id)
        const { _id, _class, name } = samples.add('organizational-unit', provider, {
          _class: region._class,
          name: 'Gebze Saha Ekibi',
          businessUniqueName: 'BLG-1-GBZ',
          unitManagerRefs: [userRef('safety')],
          childrenRefs: children.filter(isLocal),
          creationDate: at(500),
        })
        const unit = { _id, type: _class, name }
        // Both lists are split by `isLocal`, so a company stands under the region or under the new
        // unit, not under both.
        store.put('organizational-unit', {
          ...region,
          childrenRefs: [unit, ...children.filter((child) => !isLocal(child))],
        })
      },
    },
  },
})
