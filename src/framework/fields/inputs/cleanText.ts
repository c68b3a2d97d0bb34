const tag = /<\/?[a-z!?][^>]*>?/gi
/** Elements that do something without a single attribute. */
const active =
  /^(script|style|iframe|svg|math|template|textarea|title|select|xmp|plaintext|no(script|embed|frames))$/i

/** "Ali <ali@karacinar.example>" and "when p<a" only look like markup. */
function isHarmful(text: string): boolean {
  // A tag without an end would take it from whatever follows the text.
  const { head, body } = new DOMParser().parseFromString(`<body>${text}>`, 'text/html')
  return [...head.querySelectorAll('*'), ...body.querySelectorAll('*')].some(
    ({ localName, attributes }) => active.test(localName) || [...attributes].some(({ value }) => value),
  )
}

/** What a person typed, without markup that could do harm wherever the text is shown one day. */
export function cleanText(text: string): string {
  if (text.search(tag) < 0 || !isHarmful(text)) return text
  return cleanText(text.replace(tag, ''))
}
