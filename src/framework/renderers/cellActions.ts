import { showDocument } from '@/core/documentViewer'

/** The `data-*` attributes of the clicked element that have a value, by their names in camel case. */
export type ActionData = Readonly<Record<string, string>>
export type CellAction = (data: ActionData) => unknown

const actions = new Map<string, CellAction>([
  [
    'show-document-modal',
    ({ param, tokenId, isVideo, mimeType }) => {
      if (param) void showDocument({ document: param, tokenId, mimeType, video: isVideo === 'true' })
    },
  ],
])

/** Says what a click on markup with `data-action="<name>"` does, anywhere on the page. Modules use `cellActions`. */
export function onCellAction(name: string, action: CellAction): void {
  actions.set(name, action)
}

const run = (name: string, data: DOMStringMap) =>
  actions.get(name)?.(Object.fromEntries(Object.entries(data).filter(([, value]) => value)) as ActionData)

/** For links that lead nowhere. */
const emphasise = (element: HTMLElement) =>
  element.animate([{}, { transform: 'translateY(-3px)', color: 'green' }, {}], 100)

function act(event: Event, element: HTMLElement): void {
  const { action, ...data } = element.dataset
  if (action === 'link-click') {
    if (!element.hasAttribute('href')) emphasise(element)
    return
  }
  event.preventDefault()
  run(action!, data)
}

const storedFile = /\/resource\/binary-resource\/|\/managed-resource\/data\//

/** The phone app's web view can't open a stored file itself. */
function openStoredFile(event: Event, link: HTMLAnchorElement): void {
  const path = link.href.split(/[#?]/)[0]!
  if (!storedFile.test(path) || path.endsWith('/') || !actions.has('view-document')) return
  event.preventDefault()
  run('view-document', {
    docData: path.split('/').at(-1),
    tokenId: path.match(/\/tokened-content\/([^/]+)/)?.[1],
    fileName: link.dataset.fileName || link.textContent.trim(),
  })
}

function onClick(event: Event): void {
  const target = event.target as Element
  const element = target.closest<HTMLElement>('[data-action]')
  if (element) return act(event, element)
  const link = 'deviceBridge' in window && target.closest('a')
  if (link) openStoredFile(event, link)
}

/** Makes the links and buttons in cells work, from the page's start on. */
export const listenForClicks = (): void => document.addEventListener('click', onClick)
