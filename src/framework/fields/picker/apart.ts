import { typeInfo } from '@/core/records/typeInfo'
import { labelService } from '../../modules/labels'

type Fields = Partial<Record<string, unknown>>

/** For types that declare nothing, and entries that don't tell their type. */
const ofAnyType = ['companyRef']

const declaredFor = (type: string | undefined) => typeInfo.getTypeInfo(type)?.tellApart ?? ofAnyType

/** The fields of a type that `detailsOf` shows. */
export const fieldsToTellApart = (type: string): string[] =>
  declaredFor(type).map((one) => (typeof one === 'string' ? one : one.field))

/** What tells a record from others of its name, as far as its fields say it. */
export function detailsOf(record: object, type?: string): string[] {
  const fields = record as Fields
  const declared = declaredFor(type ?? ((fields._class ?? fields.type) as string | undefined))
  return declared.flatMap((one) => {
    const { field, label = undefined } = typeof one === 'string' ? { field: one } : one
    const value = fields[field]
    if (value === null || value === undefined || value === '') return []
    if (label) return labelService.label(label, value as string)
    return typeof value === 'object' ? ((value as { name?: string }).name ?? []) : String(value)
  })
}
