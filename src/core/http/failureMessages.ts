import { myalert } from '@/ui/messages/myalert'
import { findText } from '@/ui/translate'

/**
 * Shows a service message; false when no language has it. The values go along unfilled, whether the
 * text names them (`{{param0}}`) or takes them in order ("%s"), so that nothing in them is replaced.
 */
export function showMessage(kind: string, name: string, params: unknown[] = []): boolean {
  const template = findText(`SERVICE_MESSAGES.${name}`, { skipInterpolation: true })
  if (!template) return false
  const values: unknown[] = []
  let next = 0
  const text = template.replace(/\{\{\s*param(\d+)\s*\}\}|%s/g, (_placeholder, index?: string) => {
    values.push(params[index ? Number(index) : next++])
    return '%s'
  })
  myalert(kind, text, { values })
  return true
}
