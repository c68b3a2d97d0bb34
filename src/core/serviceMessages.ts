import { findText, t } from '@/ui/translate'

/** The text of a service message, its list of values filled in as `{{param0}}`, `{{param1}}` ... */
function find(name: string, params: unknown[] = []): string | undefined {
  const key = `SERVICE_MESSAGES.${name}`
  const text = findText(key, Object.fromEntries(params.map((value, index) => [`param${index}`, value])))
  return text === key ? undefined : text
}

export const serviceMessages = { find, translate: (key: string): string => t(key) }
