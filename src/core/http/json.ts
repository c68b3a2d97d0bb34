type Fields = Record<string, unknown>

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

const isStored = (item: unknown) => isObject(item) && '_id' in item

function cleanedList(list: unknown[]): unknown[] {
  let hasNull = false
  for (let index = 0; index < list.length; index++) {
    const item = list[index]
    if (isObject(item)) list[index] = cleaned(item)
    else hasNull ||= item === null
  }
  // Elsewhere its place may count, as in the values of a chart or the rows of an assessment.
  return hasNull && list.some(isStored) ? list.filter((item) => item !== null) : list
}

function withoutNullFields(fields: Fields): Fields {
  const kept: Fields = {}
  for (const name in fields) if (fields[name] !== null) kept[name] = fields[name]
  return kept
}

/** An object with such a field is made anew, because `delete` would slow down every later use of it. */
function cleaned(value: object): object {
  if (Array.isArray(value)) return cleanedList(value)
  const fields = value as Fields
  let hasNull = false
  for (const name in fields) {
    const field = fields[name]
    if (isObject(field)) fields[name] = cleaned(field)
    else hasNull ||= field === null
  }
  return hasNull ? withoutNullFields(fields) : fields
}

/**
 * What the server has sent, without the fields that are `null`: the client knows only "missing". The whole
 * answer may be `null`, which says that there is none.
 */
export const withoutNulls = <Value>(value: Value): Value =>
  isObject(value) ? (cleaned(value) as Value) : value

/** `JSON.parse` for whatever comes from the server. */
export function parseAnswer(text: string): unknown {
  const value: unknown = JSON.parse(text)
  return text.includes('null') ? withoutNulls(value) : value
}
