import { clientConfig } from '@/core/config'
import { isHtmlPage } from '@/core/http/htmlPage'
import { messages, tell } from './messages'
import type { PhoneShell } from './phoneShell'

const types = new Map([
  ['pdf', 'application/pdf'],
  ['xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
  ['html', 'text/html'],
  ['css', 'text/css'],
  ['js', 'text/javascript'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['gif', 'image/gif'],
])

/** File systems take 255 bytes, and a Turkish letter needs two. */
const longestName = 120

/** A name that stays inside its folder, whatever a record or an address calls the file. */
export function safeFileName(name: string): string {
  const plain = name.replaceAll(/[/\\\p{Cc}]/gu, '_').replace(/^\.+/, '_') || '_'
  const ending = /\.\w{1,8}$/.exec(plain)?.[0] ?? ''
  return plain.length > longestName ? plain.slice(0, longestName - ending.length) + ending : plain
}

/** Reports have no ending in their addresses, so whatever is unknown counts as a PDF. */
export function fileAt(address: string): { name: string; type: string } {
  const name = address.slice(address.lastIndexOf('/') + 1)
  const type = name.includes('.') && types.get(name.slice(name.lastIndexOf('.') + 1).toLowerCase())
  return type ? { name, type } : { name: `${name}.pdf`, type: 'application/pdf' }
}

export function b64toBlob(base64: string, type: string): Blob {
  const text = atob(base64.replace(/^data:image\/(png|jpe?g);base64,/, ''))
  return new Blob([Uint8Array.from(text, (letter) => letter.charCodeAt(0))], { type })
}

async function download(address: string, type: string): Promise<Blob> {
  // The server is another origin here, and gives its reports to a session only.
  const isOwn = address.startsWith(`${clientConfig.restBaseUrl}/`)
  const answer = await fetch(address, { credentials: isOwn ? 'include' : 'omit' })
  if (!answer.ok) throw new Error(`${address}: ${answer.status}`)
  const data = await answer.blob()
  // A proxy or a hotel's network answers with its sign-in page.
  if (type !== 'text/html' && isHtmlPage(await data.slice(0, 200).text(), data.type))
    throw new Error(`${address}: a page in place of the file`)
  return data
}

/** Saves files where the user finds them again. */
export function deviceFiles(shell: PhoneShell, isIos: () => boolean) {
  let target: { directory: string; shownAs: string } | undefined

  async function chooseDirectory(): Promise<void> {
    const found = (await shell.files?.directories().catch(() => undefined)) ?? {}
    const directory = isIos()
      ? found.documents
      : found.externalData || found.externalCache || found.data || found.cache
    const root = (!isIos() && found.externalRoot) || ''
    target = directory
      ? { directory, shownAs: directory.startsWith(root) ? directory.slice(root.length) : directory }
      : undefined
  }

  async function writeFile(wanted: string, data: Blob, type: string, openAfter = true): Promise<void> {
    if (!target) await chooseDirectory()
    const { files } = shell
    if (!target || !files) return tell(shell, messages.noDirectory)
    const { directory, shownAs } = target
    const name = safeFileName(wanted)
    const address = await files.write(directory, name, data).catch(() => undefined)
    if (!address) return tell(shell, messages.notWritten(name))
    const openFolder = () => files.open(directory).catch(() => tell(shell, messages.notOpened(name, shownAs)))
    await (openAfter ? files.open(address, type).catch(openFolder) : openFolder())
  }

  async function writeUrl(address: string): Promise<void> {
    const { name, type } = fileAt(address)
    const data = await download(address, type).catch(() => undefined)
    if (data) await writeFile(name, data, type)
    else tell(shell, messages.notDownloaded())
  }

  return { chooseDirectory, writeFile, writeUrl }
}
