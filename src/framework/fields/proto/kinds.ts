/**
 * Pairs each kind of field with its value and its settings; FieldProps takes the value out, so
 * that "date" leaves only startDate and "text" maxlength and mask.
 */
export interface FieldKinds {
  text: { value: string | null | undefined; maxlength?: number; mask?: string }
  date: { value: number | null | undefined; startDate?: string | number }
  buttons: { value: unknown; buttonItems?: readonly unknown[]; multi?: boolean }
  boolean: { value: boolean | undefined | null; onLabel?: string }
  nameLikeFromList: { value: { _id?: string; name?: string } | null | undefined; selectFromList?: readonly { _id?: string; name?: string }[] }
}
export type FieldKind = keyof FieldKinds
export type FieldProps<Kind extends FieldKind> = Omit<FieldKinds[Kind], 'value'>
