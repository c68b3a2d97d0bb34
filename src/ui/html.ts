/** Markup that is safe to show as it is; only the `html` tag makes it. */
class Markup {
  constructor(private readonly markup: string) {}

  toString(): string {
    return this.markup
  }
}
export type Html = Markup

export type Content = Html | string | number | false | null | undefined | readonly Content[]

export const isHtml = (value: unknown): value is Html => value instanceof Markup

const entities: Record<string, string> = {
  '&': '&amp;',
  '"': '&quot;',
  "'": '&#39;',
  '<': '&lt;',
  '>': '&gt;',
}
const characters = Object.fromEntries(
  Object.entries(entities).map(([character, entity]) => [entity, character]),
)

const escaped = (text: string): string => text.replace(/[&"'<>]/g, (character) => entities[character]!)

function markupOf(content: Content): string {
  if (Array.isArray(content)) return content.map(markupOf).join('')
  if (isHtml(content)) return content.toString()
  return content || content === 0 ? escaped(String(content)) : ''
}

/**
 * Markup from a template. Text put into it is shown as text, also between the quotes of an attribute;
 * what is missing or false leaves no trace.
 */
export const html = (parts: TemplateStringsArray, ...contents: Content[]): Html =>
  new Markup(parts.map((part, index) => part + markupOf(contents[index])).join(''))

/** Also between a block and what stands beside it. */
const lineBreak = /<br ?\/?>|(?<=\S)\s*(<\/?(div|p|li)\b[^>]*>\s*)+(?=\S)/g

/** What a reader sees of it. */
export function textOf(content: Html | string | number | null | undefined): string {
  if (!isHtml(content)) return String(content ?? '')
  return content
    .toString()
    .replace(lineBreak, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/&\S+?;/g, (entity) => characters[entity] ?? entity)
}
