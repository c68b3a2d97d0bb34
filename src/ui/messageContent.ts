const memberPath = /\{\{\s*([\w$]+(?:\.[\w$]+)*)\s*\}\}/g

function member(scope: unknown, path: string): unknown {
  let value: unknown = scope
  for (const name of path.split('.')) {
    if (value === null || typeof value !== 'object' || !Object.hasOwn(value, name)) return undefined
    value = (value as Record<string, unknown>)[name]
  }
  return value
}

/**
 * Fills a message template: `{{member.path}}` from the scope and "%s" from the values, in order.
 * Only the template is searched, never what was put into it.
 */
export function evalMessageContent(content: string, scope: object, values: unknown[] = []): string {
  const pattern = values.length ? new RegExp(`${memberPath.source}|%s|%%`, 'g') : memberPath
  let next = 0
  return content.replace(pattern, (placeholder, path?: string) => {
    if (path) return String(member(scope, path) ?? '')
    if (placeholder === '%%') return '%'
    return next < values.length ? String(values[next++] ?? '') : placeholder
  })
}

export const isBlank = (text: string | null | undefined): boolean => !text?.trim()
export const isNotBlank = (text: string | null | undefined): text is string => !isBlank(text)
