import { storedText } from '@/core/storage'
import { clock } from '@/ui/clock'
import type { DeviceBridge, Link, PushPayload } from '@/ui/deviceBridge'
import { b64toBlob, deviceFiles } from './files'
import { followLink } from './followLink'
import { messages, tell } from './messages'
import { signInAtProvider } from './oauth'
import type { Permission, PhoneShell } from './phoneShell'
import { hasUnsavedWork, linkIn, PushMessages } from './pushMessages'

const pushToken = storedText('firebaseId')
const ignore = () => {}

/** The device's services for the pages, on top of a phone shell. */
export function createBridge(shell: PhoneShell): DeviceBridge {
  let platform = 'unknown'
  let version = 0
  /** The link that was followed last; true when it replaces this page. */
  let isLeaving = Promise.resolve(false)
  const files = deviceFiles(shell, () => platform === 'ios')
  const eventEmitter = new PushMessages()

  function setUrl(link: Link): void {
    const text = typeof link === 'object' ? link?.url : link
    if (text) isLeaving = followLink(shell, text).catch(() => false)
  }

  async function onPushMessage(payload: PushPayload, isTapped: boolean): Promise<void> {
    const link = linkIn(payload)
    const follows = !!link && (isTapped || !hasUnsavedWork())
    if (follows) setUrl(link)
    eventEmitter.announce({ payload, clickNotification: isTapped }, follows && (await isLeaving))
  }

  async function registerForPush({ push }: PhoneShell): Promise<void> {
    if (!push || !(await push.requestPermission())) return
    push.onMessage(onPushMessage)
    if (!pushToken.load()) push.token().then((token) => token && pushToken.save(token), ignore)
  }

  async function askForPermissions({ isGranted, request }: NonNullable<PhoneShell['permissions']>) {
    const ensure = async (permission: Permission) => (await isGranted(permission)) || request(permission)
    await registerForPush(shell).catch(ignore)
    await ensure('camera').catch(ignore)
    await ensure('microphone').catch(ignore)
    if (platform === 'android')
      await (version >= 13 ? request('images', 'video') : ensure('storage')).catch(ignore)
    // A new permission may have opened a better folder.
    if (platform === 'android' || platform === 'ios') clock.after(100, files.chooseDirectory)
  }

  function startApplication(): void {
    if (window.myApp) window.myApp.start()
    else clock.after(50, startApplication)
  }

  async function onDeviceReady(device: { platform?: string; version?: string }): Promise<void> {
    platform = device.platform?.toLowerCase() || 'unknown'
    version = Number.parseFloat(device.version ?? '') || 0
    void files.chooseDirectory()
    if (shell.permissions) void askForPermissions(shell.permissions)
    else tell(shell, messages.noPermissions)
    shell.onLink?.(setUrl)
    clock.after(450, () => shell.styleStatusBar?.('#3d3d3d').catch(ignore))
    // The first pages move on by themselves, and would overtake a link that has started the app.
    if (!(await isLeaving)) startApplication()
  }

  async function takePicture(source: string): Promise<Blob | void> {
    try {
      const address = await shell.camera.takePicture(source === 'camera' ? 'camera' : 'library')
      return address ? await shell.camera.read(address) : tell(shell, messages.noPictureFile)
    } catch {
      tell(shell, messages.noPicture)
    }
  }

  return {
    initialize: () => void shell.ready().then(onDeviceReady),
    writeFile: (name, data, type, _inline, openAfter) => void files.writeFile(name, data, type, openAfter),
    writeUrl: (address) => void files.writeUrl(address),
    b64toBlob,
    getCameraPicture: (take, source = 'camera') =>
      void takePicture(source).then((picture) => picture && take([picture])),
    redirectWithOauth: ({ data }, restBase, provider) => signInAtProvider(shell, data, restBase, provider),
    getIsIos: () => platform === 'ios',
    getIsAndroid: () => platform === 'android',
    eventEmitter,
    handleOpenURL: setUrl,
    setUrl,
  }
}

/** The app has one window: on iOS a link to one of its pages in another does nothing. */
function stayInWindow({ target }: Event): void {
  const link = target instanceof Element && target.closest<HTMLAnchorElement>('a[target]')
  if (link && link.host === location.host) link.removeAttribute('target')
}

/** Must run before any other script of a page: they look for the bridge as they load. */
export function installBridge(shell: PhoneShell): void {
  const bridge = createBridge(shell)
  window.deviceBridge = bridge
  window.handleOpenURL = bridge.handleOpenURL
  document.addEventListener('click', stayInWindow, { capture: true })
  bridge.initialize()
}
