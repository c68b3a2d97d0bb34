import { t } from '@/ui/translate'

/** The rule of a field that must not stay empty; `key` names what it says then. */
export const required = (key: string) => (value: unknown) => !!String(value ?? '').trim() || t(key)
