import { parse } from 'vue/compiler-sfc'

/** As much of a template's node as is read here. */
interface TemplateNode {
  type: number
  tag?: string
  /** Of a text. */
  content?: string
  props?: { type: number; name: string; value?: { content: string } }[]
  children?: TemplateNode[]
  loc: { start: { line: number } }
}
const textNode = 2
const plainAttribute = 6

const shownAttributes = ['label', 'title', 'placeholder', 'aria-label', 'alt', 'hint']
const isWord = (text = '') => /\p{L}{2}/u.test(text)
const isKey = (text: string) => /^[\w-]+(\.[\w-]*)+$|^[A-Z][A-Z\d_]+$/.test(text)

/** Texts that stand in a template in one language; `lang` or `translate="no"` says that this is meant. */
export function plainTexts(component: string): { line: number; text: string }[] {
  const found: { line: number; text: string }[] = []
  function visit(node: TemplateNode): void {
    const props = (node.props ?? []).filter(({ type }) => type === plainAttribute)
    if (node.tag === 'kbd' || props.some(({ name }) => name === 'lang' || name === 'translate')) return
    const texts = [
      node.type === textNode ? node.content : undefined,
      ...props.flatMap(({ name, value }) =>
        shownAttributes.includes(name) && !isKey(value?.content ?? '') ? value?.content : undefined,
      ),
    ]
    for (const text of texts)
      if (isWord(text)) found.push({ line: node.loc.start.line, text: text!.trim().replace(/\s+/g, ' ') })
    node.children?.forEach(visit)
  }
  const { template } = parse(component, { sourceMap: false }).descriptor
  if (template?.ast) visit(template.ast as unknown as TemplateNode)
  return found
}
