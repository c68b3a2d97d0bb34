import { computed, type ComputedRef, watch } from 'vue'
import { type Company, type CompanyRecord, instrumentCompany } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import { useRead } from '@/core/read/useRead'
import type { TulanRecord } from '@/core/records/types'
import type { EntityDetail } from './entityDetail'

/**
 * The first of the companies that share a record, which the user may replace. What the record has from it, such as the
 * place, is `moved` to the new one. A save waits for that.
 *
 * @example
 * const company = useFirstCompany(screen, () => props.company, (now, before) =>
 *   fillIn(record, { location: placeOf(now) }, { location: placeOf(before) }),
 * )
 */
export function useFirstCompany<Kind extends TulanRecord>(
  screen: Pick<EntityDetail<Kind>, 'record' | 'beingEdited' | 'needs'>,
  /** The one that the page was opened with. */
  opened: () => Company | null | undefined,
  moved: (now: CompanyRecord, before: CompanyRecord) => void,
): ComputedRef<Company> {
  const first = () => screen.record.companyRefs?.[0]
  const isOpened = () => !first() || first()!._id === opened()?._id
  const other = useRead(
    () => !isOpened() && first()!._id,
    (id) => companyService.getCompany(id, { showError: false }).catch(() => null),
  )
  screen.needs(other)
  const company = computed(() => {
    const known = isOpened() ? opened() : other.data
    return known ?? instrumentCompany<CompanyRecord>({ ...first() })
  })

  let before = company.value
  watch(
    () => !other.isLoading && company.value,
    (now) => {
      if (!now) return
      if (screen.beingEdited && now._id !== before._id) moved(now, before)
      before = now
    },
  )
  return company
}
