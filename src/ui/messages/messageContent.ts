const memberPath = /\{\{\s*([\w$]+(?:\.[\w$]+)*)\s*\}\}/g

function member(scope: unknown, path: string): unknown {
  let value: unknown = scope
  for (const name of path.split('.')) {
    if (value === null || typeof value !== 'object' || !Object.hasOwn(value, name)) return undefined
    value = (value as Record<string, unknown>)[name]
  }
  return value
}

/** Fills each `{{member.path}}` of a message template from the scope. */
export const evalMessageContent = (content: string, scope: object): string =>
  content.replace(memberPath, (_placeholder, path: string) => String(member(scope, path) ?? ''))

/** Fills each "%s" with the next value; without values the text stays as it is. */
export function fillInOrder(text: string, values: unknown[] = []): string {
  if (!values.length) return text
  let next = 0
  return text.replace(/%s|%%/g, (placeholder) => {
    if (placeholder === '%%') return '%'
    return next < values.length ? String(values[next++] ?? '') : placeholder
  })
}

const isBlank = (text: string | null | undefined): boolean => !text?.trim()
export const isNotBlank = (text: string | null | undefined): text is string => !isBlank(text)
