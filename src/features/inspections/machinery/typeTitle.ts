import { labelService } from '@/framework/modules/labels'
import type { MachineryType } from './machinery'

export const typeTitle = ({ group, name }: MachineryType): string =>
  group ? `${labelService.label('machineryTypeGroupFilter', group)} > ${name}` : name
