import { clientConfig } from '@/core/config'
import { deviceDetectorService } from '@/core/deviceDetector'
import { registerResourceLoader } from '@/core/documentViewer'
import { myhttp } from '@/core/http/myhttp'

const segmentsOf = (path: string) => path.split('/').map(decodeURIComponent)

/** Reads what only signed-in users get; answers with an address that any element can show. */
async function fetchProtected(address: string): Promise<string> {
  const { pathname, searchParams } = new URL(address.slice(clientConfig.restBaseUrl.length), 'http://path')
  const [, root = '', ...segments] = segmentsOf(pathname)
  // Not by `myrest`, which would forget its kept answers with every picture.
  const answer = await myhttp({
    method: 'GET',
    root,
    segments,
    params: Object.fromEntries(searchParams),
    responseType: 'blob',
    showError: false,
  })
  return answer.ok && answer.data instanceof Blob ? URL.createObjectURL(answer.data) : ''
}

const isProtected = (address: string) => address.startsWith(`${clientConfig.restBaseUrl}/`)

const wanted = new WeakMap<HTMLImageElement, string>()

/** Gives an image its picture, also one that the server keeps behind the login; false when that can't be had. */
export async function showPicture(image: HTMLImageElement, address = ''): Promise<boolean> {
  wanted.set(image, address)
  // Somebody else's picture would stay until this one is there.
  image.removeAttribute('src')
  const source = isProtected(address) ? await fetchProtected(address) : address
  if (wanted.get(image) !== address) {
    URL.revokeObjectURL(source)
    return true
  }
  if (!source) return !address
  image.src = source
  if (source !== address) image.addEventListener('load', () => URL.revokeObjectURL(source), { once: true })
  return true
}

const marked = 'img[ngp-src]'

function showIn(node: Node): void {
  if (!(node instanceof Element)) return
  const images = node.matches(marked) ? [node] : node.querySelectorAll(marked)
  for (const image of images as Iterable<HTMLImageElement>)
    void showPicture(image, image.getAttribute('ngp-src') ?? '')
}

/**
 * The web view of the phone app on iOS shows nothing that the server protects: there the pictures in
 * cells, which name their address as `ngp-src`, and those that open above the page are fetched.
 */
export function fetchPicturesForWebView(): void {
  if (!('deviceBridge' in window) || !deviceDetectorService.isIos) return
  registerResourceLoader(fetchProtected)
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) addedNodes.forEach(showIn)
  }).observe(document.body, { childList: true, subtree: true })
}
