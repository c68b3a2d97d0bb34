import { t } from '@/ui/translate'

/** What is wrong with a text that is too long. An input's own limit would cut what is pasted, without a word. */
export const tooLong = (text: string | null | undefined, most: number): string | undefined =>
  text && text.length > most ? t('FORM_FIELD.TOO_LONG', { count: most }) : undefined

/** The same as a rule of the kit's inputs. */
export const atMost = (most: number) => (text: string | null) => tooLong(text, most) ?? true
