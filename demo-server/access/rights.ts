import { moduleIds } from '../../src/catalog/modules.ts'
import { rightIds as catalogRights } from '../../src/catalog/rights.ts'

/** Every right that a user can have. */
export const rightIds: string[] = [...catalogRights, ...moduleIds.map((id) => `MODULE_${id}`)]
