/*
 * Gives a machine type its display title, as "group > name", or the name alone if it has no group.
 */
import { labelService } from '@/framework/modules/labels'
import { nameIn } from '@/framework/renderers/lookups'
import type { MachineryType } from './machinery'

export function typeTitle(type: MachineryType): string {
  const name = nameIn('machineryTypes', type) ?? ''
  return type.group ? `${labelService.label('machineryTypeGroupFilter', type.group)} > ${name}` : name
}
