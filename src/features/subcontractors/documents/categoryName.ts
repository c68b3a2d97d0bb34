import type { ReferenceItem } from '@/core/records/types'
import { useCategories } from '@/framework/documents/useCategories'

/**
 * Names document categories in the user's language; records keep the name that they were saved with.
 *
 * @example const categoryName = useCategoryName()
 */
export function useCategoryName(): (category: Partial<ReferenceItem> | undefined) => string {
  const categories = useCategories(() => ({}))
  return (category) => (category?._id && categories.get(category._id).name) || category?.name || ''
}

/** "Certificate (crane operator)" */
export const withSubCategory = (name: string, subCategory: string | undefined): string =>
  subCategory ? `${name} (${subCategory})` : name
