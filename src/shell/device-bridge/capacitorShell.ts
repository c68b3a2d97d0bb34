/*
 * Gives the web app one interface to the phone, built on Capacitor plugins and on Cordova's in-app
 * browser. Several parts are undefined when their plugin is missing, so callers have to look
 * before using them. Some calls depend on earlier ones: ready() starts the listening for links,
 * files.directories() teaches write() the addresses, and camera.read() fetches what takePicture()
 * has returned.
 */
import { FCM } from '@capacitor-community/fcm'
import { FileOpener } from '@capacitor-community/file-opener'
import { App } from '@capacitor/app'
import { Camera, CameraResultType, CameraSource } from '@capacitor/camera'
import { Capacitor } from '@capacitor/core'
import { Device } from '@capacitor/device'
import { Dialog } from '@capacitor/dialog'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { PushNotifications, type PushNotificationSchema } from '@capacitor/push-notifications'
import { StatusBar, Style } from '@capacitor/status-bar'
import type { PushPayload } from '@/ui/deviceBridge'
import type { BrowserWindow, Permission, PhoneShell } from './phoneShell'

/** Of the plugins for an in-app browser only Cordova's tells which address failed to load. */
interface InAppBrowser {
  open(
    address: string,
    target: string,
    options: string,
  ): Pick<BrowserWindow, 'show' | 'close'> & {
    addEventListener(name: string, listener: (event: { url: string }) => void): void
  }
}

/**
 * The part is built either way, so building it must not call the plugin yet.
 */
const ifAvailable = <Part>(plugin: string, part: Part) =>
  Capacitor.isPluginAvailable(plugin) ? part : undefined

/**
 * One object for images and video, so that request() can recognise the two as the same permission.
 */
const photos = {
  state: async () => (await Camera.checkPermissions()).photos,
  request: () => Camera.requestPermissions({ permissions: ['photos'] }),
}

const permissions: Record<Permission, { state(): Promise<string>; request(): Promise<unknown> }> = {
  camera: {
    state: async () => (await Camera.checkPermissions()).camera,
    request: () => Camera.requestPermissions({ permissions: ['camera'] }),
  },
  // The web view asks the system when a page first uses the microphone. It can't tell the system's answer
  // later, and asking again on every page would switch the microphone on each time.
  microphone: {
    state: async () => localStorage.getItem('microphoneAsked') ?? 'prompt',
    async request() {
      // Noted before the question is put, so a refusal, which makes getUserMedia reject, is noted
      // too. The stream serves just to bring up the system's prompt, and its tracks are stopped at
      // once.
      localStorage.setItem('microphoneAsked', 'granted')
      for (const track of (await navigator.mediaDevices.getUserMedia({ audio: true })).getTracks())
        track.stop()
    },
  },
  storage: {
    state: async () => (await Filesystem.checkPermissions()).publicStorage,
    request: () => Filesystem.requestPermissions(),
  },
  images: photos,
  video: photos,
}

const directories = {
  documents: Directory.Documents,
  externalRoot: Directory.ExternalStorage,
  externalData: Directory.External,
  externalCache: Directory.ExternalCache,
  data: Directory.Data,
  cache: Directory.Cache,
}

const base64Of = (data: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    // A data URL such as data:text/plain;base64,SGk= is cut down to SGk=, the bare base64 that the
    // plugin writes.
    reader.addEventListener('load', () => resolve(String(reader.result).replace(/^.*;base64,/s, '')))
    reader.addEventListener('error', () => reject(reader.error))
    reader.readAsDataURL(data)
  })

function deviceFiles(): PhoneShell['files'] {
  // Filled by directories() and read by write(): the plugin wants a directory's constant, while
  // callers know its address.
  const byAddress = new Map<string, Directory>()
  return {
    async directories() {
      const found: Record<string, string> = {}
      for (const [name, directory] of Object.entries(directories)) {
        // A directory whose address can't be told is left out instead of failing them all.
        const { uri } = await Filesystem.getUri({ directory, path: '' }).catch(() => ({ uri: '' }))
        if (!uri) continue
        found[name] = uri
        // Where two directories share an address the first listed keeps it, documents before data
        // for example.
        if (!byAddress.has(uri)) byAddress.set(uri, directory)
      }
      return found
    },
    // Returns the address of the written file, whose name can differ from the one given: 'Rate 5%:
    // a.pdf' becomes 'Rate 5__ a.pdf'.
    async write(address, name, data) {
      // Android's shared storage refuses the first of these, and the plugins read the last two as in a URL.
      const path = name.replaceAll(/["*:<>?|#%]/g, '_')
      const directory = byAddress.get(address)
      return (await Filesystem.writeFile({ directory, path, data: await base64Of(data) })).uri
    },
    open: (filePath, contentType) => FileOpener.open({ filePath, contentType }),
  }
}

/**
 * The fields of data are spread last, so a title or body in there wins over that of the
 * notification.
 */
const payloadOf = ({ title, body, data }: PushNotificationSchema): PushPayload => ({
  title,
  body,
  data,
  ...(data as object),
})

const push: PhoneShell['push'] = {
  requestPermission: async () => (await PushNotifications.requestPermissions()).receive === 'granted',
  async token() {
    // The outcome of register() comes as an event and not as its result, hence the listeners are
    // added first.
    await new Promise((resolve, reject) => {
      void PushNotifications.addListener('registration', resolve)
      void PushNotifications.addListener('registrationError', reject)
      PushNotifications.register().catch(reject)
    })
    // On iOS the registration gives Apple's token, which the server can't send to.
    return (await FCM.getToken()).token
  },
  // The flag tells whether the user has acted on the notification (true) or it has merely arrived
  // (false).
  onMessage(listener) {
    void PushNotifications.addListener('pushNotificationReceived', (message) =>
      listener(payloadOf(message), false),
    )
    void PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
      listener(payloadOf(notification), true),
    )
  },
}

function openBrowser(address: string): BrowserWindow {
  const { cordova } = window as unknown as { cordova: { InAppBrowser: InAppBrowser } }
  const browser = cordova.InAppBrowser.open(address, '_blank', 'location=no,toolbar=no')
  return {
    onLoad: (listener) => browser.addEventListener('loadstop', listener),
    onLoadError: (listener) => browser.addEventListener('loaderror', ({ url }) => listener(url)),
    onClose: (listener) => browser.addEventListener('exit', listener),
    show: () => browser.show(),
    close: () => browser.close(),
  }
}

/** The shell of the Android and iOS apps. */
export function capacitorShell(): PhoneShell {
  // Links that come before anyone listens wait here.
  const early: string[] = []
  let onLink = (link: string) => void early.push(link)
  return {
    async ready() {
      // The link that has started the app is handed to the first listener.
      await App.addListener('appUrlOpen', ({ url }) => onLink(url))
      const { platform, osVersion } = await Device.getInfo()
      return { platform, version: osVersion }
    },
    permissions: ifAvailable('Camera', {
      // Compared exactly: 'prompt', or 'limited' access to photos, doesn't count as granted.
      isGranted: async (name: Permission) => (await permissions[name].state()) === 'granted',
      async request(...names: Permission[]) {
        // One question after the other, and the Set drops repeats: images and video together ask
        // once.
        for (const permission of new Set(names.map((name) => permissions[name]))) await permission.request()
      },
    }),
    push: ifAvailable('PushNotifications', push),
    onLink(listener) {
      // Replaced before the queue is emptied, so a later link goes straight to the listener. A
      // second listener takes the place of the first and doesn't get the old links again.
      onLink = (link) => void listener(link)
      for (const link of early.splice(0)) listener(link)
    },
    styleStatusBar: ifAvailable('StatusBar', async (color: string) => {
      // Without the overlay the page begins below the bar, and the bar's background colour shows.
      await StatusBar.setOverlaysWebView({ overlay: false })
      await StatusBar.setBackgroundColor({ color })
      // Named after the background that it is meant for.
      await StatusBar.setStyle({ style: Style.Dark })
    }),
    files: ifAvailable('Filesystem', deviceFiles()),
    camera: {
      async takePicture(source) {
        const { webPath } = await Camera.getPhoto({
          source: source === 'camera' ? CameraSource.Camera : CameraSource.Photos,
          resultType: CameraResultType.Uri,
          quality: 100,
          correctOrientation: true,
          saveToGallery: true,
          allowEditing: false,
        })
        return webPath
      },
      async read(address) {
        const answer = await fetch(address)
        // fetch doesn't reject on an HTTP error, so an error page would otherwise pass for the
        // picture.
        if (!answer.ok) throw new Error(`${address}: ${answer.status}`)
        return answer.blob()
      },
    },
    openBrowser,
    dialogs: ifAvailable<PhoneShell['dialogs']>('Dialog', {
      alert: (title, message) => Dialog.alert({ title, message }),
      confirm: async (title, message, { yes, no }) =>
        (await Dialog.confirm({ title, message, okButtonTitle: yes, cancelButtonTitle: no })).value,
    }),
  }
}
