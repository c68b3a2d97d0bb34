import type { PushPayload } from '@/ui/deviceBridge'
import type { Permission, PhoneShell } from './phoneShell'

const root = 'file:///storage/emulated/0/'

/** What a test sees of the simulated phone, and does with it. */
export interface SimulatedPhone {
  /** The permissions that were asked for, and granted. */
  asked: string[]
  files: Map<string, Blob>
  opened: { address: string; type?: string }[]
  statusBar?: string
  browser?: { address: string; isShown: boolean; load(): void; fail(address: string): void; close(): void }
  /** Before the page listens, it is the link that has started the app. */
  openLink(link: string): void
  push(payload: PushPayload, isTapped: boolean): void
}

/** Hands events on, and keeps those that come before their listener. */
function channel<Values extends unknown[]>() {
  const early: Values[] = []
  let hear = (...values: Values) => void early.push(values)
  return {
    send: (...values: Values) => hear(...values),
    listen(listener: (...values: Values) => void) {
      hear = (...values) => void listener(...values)
      for (const values of early.splice(0)) listener(...values)
    },
  }
}

async function drawPicture(): Promise<Blob> {
  const canvas = new OffscreenCanvas(640, 480)
  const paper = canvas.getContext('2d')!
  paper.fillStyle = '#e0b400'
  paper.fillRect(0, 0, 640, 480)
  paper.fillStyle = '#1c252e'
  for (let left = 0; left < 640; left += 160) paper.fillRect(left, 0, 80, 480)
  return canvas.convertToBlob({ type: 'image/jpeg' })
}

/**
 * A phone that lives in the page, for tests and for trying the app in a browser. It uses the browser's dialogs.
 *
 * @example
 * const { shell, phone } = simulatedShell({ platform: 'iOS', version: '17.4' })
 */
export function simulatedShell(device = { platform: 'Android', version: '14' }) {
  const links = channel<[string]>()
  const messages = channel<[PushPayload, boolean]>()
  const phone: SimulatedPhone = {
    asked: [],
    files: new Map(),
    opened: [],
    openLink: links.send,
    push: messages.send,
  }
  const shell: PhoneShell = {
    ready: async () => device,
    permissions: {
      isGranted: async (permission) => phone.asked.includes(permission),
      request: async (...permissions: Permission[]) => void phone.asked.push(permissions.join('+')),
    },
    push: {
      requestPermission: async () => !!phone.asked.push('push'),
      token: async () => 'simulated-push-token',
      onMessage: messages.listen,
    },
    onLink: links.listen,
    styleStatusBar: async (background) => void (phone.statusBar = background),
    files: {
      directories: async () => ({
        documents: 'file:///Documents/',
        externalRoot: root,
        externalData: `${root}Android/data/app/files/`,
        cache: 'file:///cache/',
      }),
      async write(directory, name, data) {
        phone.files.set(directory + name, data)
        return directory + name
      },
      open: async (address, type) => void phone.opened.push({ address, type }),
    },
    camera: { takePicture: async (source) => `file:///cache/${source}.jpg`, read: drawPicture },
    openBrowser(address) {
      const [loads, failures, ends] = [channel<[]>(), channel<[string]>(), channel<[]>()]
      const browser = { address, isShown: false, load: loads.send, fail: failures.send, close: ends.send }
      phone.browser = browser
      return {
        onLoad: loads.listen,
        onLoadError: failures.listen,
        onClose: ends.listen,
        show: () => (browser.isShown = true),
        close: ends.send,
      }
    },
  }
  return { shell, phone }
}
