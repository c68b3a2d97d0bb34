import { parse } from 'vue/compiler-sfc'

/** As much of an expression's syntax tree as is read here. */
// oxlint-disable-next-line typescript/no-explicit-any
type Code = Record<string, any>

/** As much of a template's node as is read here. */
interface TemplateNode {
  type: number
  tag?: string
  /** Of a text, or of `{{ }}`. */
  content?: string | { ast?: Code | null }
  props?: {
    type: number
    name: string
    value?: { content: string }
    arg?: { content: string }
    exp?: { ast?: Code | null }
  }[]
  children?: TemplateNode[]
  loc: { start: { line: number } }
}
const comment = 3
const plainAttribute = 6

const shownAttributes = ['label', 'title', 'placeholder', 'aria-label', 'alt', 'hint']
const isShown = (attribute = '') => shownAttributes.includes(attribute)
const isWord = (text = '') => /\p{L}{2}/u.test(text)
const isKey = (text: string) => /^[\w-]+(\.[\w-]*)+$|^[A-Z_][A-Z\d_]+$/.test(text)

/** The texts that an expression may come to, as far as it spells them out. */
function textsOf(code: Code | null | undefined): string[] {
  const of = (...parts: Code[]) => parts.flatMap(textsOf)
  switch (code?.type) {
    case 'StringLiteral':
      return [code.value]
    case 'TemplateLiteral':
      return code.quasis.map(({ value }: Code) => value.cooked)
    case 'ConditionalExpression':
      return of(code.consequent, code.alternate)
    case 'LogicalExpression':
      return of(code.left, code.right)
    default:
      return []
  }
}

/** Several words for a button, a column or a message, in place of a key. */
const spelledOut =
  /(?:\b(?:label|title|message|header|placeholder): |\bmyalert\('[\w-]+', )'([^'\n]*\p{L} \p{L}[^'\n]*)'/gu

/** Texts that stand in a script in one language. */
export const plainTextsInCode = (code: string): { line: number; text: string }[] =>
  [...code.matchAll(spelledOut)].map(({ index, 1: text }) => ({
    line: code.slice(0, index).split('\n').length,
    text: text!,
  }))

/** Texts that stand in a template in one language; `lang` or `translate="no"` says that this is meant. */
export function plainTexts(component: string): { line: number; text: string }[] {
  const found: { line: number; text: string }[] = []
  function visit(node: TemplateNode): void {
    if (node.type === comment) return
    const props = (node.props ?? []).filter(({ type }) => type === plainAttribute)
    if (node.tag === 'kbd' || props.some(({ name }) => name === 'lang' || name === 'translate')) return
    const bound = (node.props ?? []).filter(({ name, arg }) => name === 'bind' && isShown(arg?.content))
    const texts = [
      ...(typeof node.content === 'string' ? [node.content] : textsOf(node.content?.ast)),
      ...props.map(({ name, value }) => (isShown(name) ? value?.content : undefined)),
      ...bound.flatMap(({ exp }) => textsOf(exp?.ast)),
    ].filter((text = '') => !isKey(text))
    for (const text of texts)
      if (isWord(text)) found.push({ line: node.loc.start.line, text: text!.trim().replace(/\s+/g, ' ') })
    node.children?.forEach(visit)
  }
  const { template } = parse(component, { sourceMap: false }).descriptor
  if (template?.ast) visit(template.ast as unknown as TemplateNode)
  return found
}
