import { inject, provide, type InjectionKey, type Ref } from 'vue'

export interface FormField {
  name: string
  label?: string
  /** Takes over what has been typed; awaited before the form is checked. */
  settle?(): Promise<unknown> | undefined
  /** A text stands in it that is no value yet. */
  isTyped?(): boolean
  valid(): boolean | Promise<boolean>
  /** Whether the value is known to be wrong or missing; unlike `valid`, asking shows nothing. */
  isUnfinished?(): boolean
  /** What is wrong with the value, ready to be read. */
  message(): string | undefined
  focus(): void
  /** The form was emptied for the next record: what is missing in it is no mistake yet. */
  startAnew?(): void
}

/** What a record screen is to the fields in it. */
export interface RecordForm {
  beingEdited: Readonly<Ref<boolean>>
  /** Answers with the function that takes the field out again. */
  register(field: FormField): () => void
}

const recordFormKey: InjectionKey<RecordForm> = Symbol('record form')

export const provideRecordForm = (form: RecordForm): void => provide(recordFormKey, form)

/** The form that a field is in, if any. */
export const useRecordForm = (): RecordForm | undefined => inject(recordFormKey, undefined)
