import { typeInfo } from '@/core/records/typeInfo'
import { typeInfoBaseTable } from '@/catalog/typeInfo'

// Before any feature adds or replaces an entry.
typeInfo.setTable(typeInfoBaseTable)

export { typeInfo }
