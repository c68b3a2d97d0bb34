const tag = /<\/?[a-z!?][^>]*>?/gi
/** Elements that do something without a single attribute. */
const active =
  /^(script|style|iframe|svg|math|template|textarea|title|select|xmp|plaintext|no(script|embed|frames))$/i
/** Attributes that load, lead somewhere, or cover the page. */
const loading = /^(src|srcset|srcdoc|href|xlink:href|style|data|action|formaction|poster|background)$/

function elementsOf(markup: string): Element[] {
  const { head, body } = new DOMParser().parseFromString(`<body>${markup}`, 'text/html')
  return [...head.querySelectorAll('*'), ...body.querySelectorAll('*')]
}

/** "onclick", but not "onset". */
const isHandler = (name: string): boolean => name.startsWith('on') && name in document.body

const isHarmfulElement = ({ localName, attributes }: Element): boolean =>
  active.test(localName) ||
  [...attributes].some(({ name, value }) => value && (loading.test(name) || isHandler(name)))

/** "Ali <ali@karacinar.example>", "when p<a" and "SpO2 <normal, BP=120/80" only look like markup. */
// A tag without an end would take it from whatever follows the text.
const isHarmful = (text: string): boolean => elementsOf(`${text}>`).some(isHarmfulElement)

function isMarkup(found: string): boolean {
  const [element] = elementsOf(found.replace('</', '<'))
  return !element || !(element instanceof HTMLUnknownElement) || isHarmfulElement(element)
}

/** What a person typed, without markup that could do harm wherever the text is shown one day. */
export function cleanText(text: string): string {
  if (text.search(tag) < 0 || !isHarmful(text)) return text
  const clean = text.replace(tag, (found) => (found.endsWith('>') && isMarkup(found) ? '' : found))
  // With a blank behind it, "<" begins no tag, and not a word is lost.
  return clean === text ? text.replace(/<(?=[a-z/!?])/gi, '< ') : cleanText(clean)
}
