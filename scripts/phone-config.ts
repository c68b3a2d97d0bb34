// Writes the native shell's configuration into the folder that is named.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { loadEnv } from 'vite'
import { pages, schemes } from '../src/shell/device-bridge/links.ts'

/**
 * The env files and `package.json` are read from here, whatever folder the command is started in.
 * A relative output folder, though, counts from the current one.
 */
const root = join(import.meta.dirname, '..')
const folder = process.argv[2]!
/**
 * Vite hands over only the names that begin with `VITE_`, its default prefix. A setting that
 * neither the env files of the mode `phone` nor the environment has is undefined.
 */
const settings = loadEnv('phone', root)

/**
 * Host names without scheme, port and path, because the manifest and the entitlements put their
 * own `https` and `applinks:` before them. An absent or empty setting falls out; one that is no
 * full address makes `new URL` throw before anything is written.
 */
const linkHosts = [settings.VITE_PUBLIC_SERVER, settings.VITE_MORVANEL_SERVER, settings.VITE_QUILLMAR_SERVER]
  .filter((address) => !!address)
  .map((address) => new URL(address!).hostname)

const capacitor = {
  appId: settings.VITE_PHONE_APP_ID,
  appName: settings.VITE_PHONE_APP_NAME,
  webDir: 'www',
  backgroundColor: '#f6f7f9',
  // The pages and the server know the app by these words.
  android: { appendUserAgent: 'HalvestorMobileBrowser TasmolindeAndroid' },
  ios: { appendUserAgent: 'HalvestorMobileBrowser TasmolindeIos' },
  plugins: {
    // The web view on iOS sends no cookie to another site, which the server is for these pages.
    CapacitorHttp: { enabled: true },
    PushNotifications: { presentationOptions: ['badge', 'sound', 'alert'] },
  },
}

/** Capacitor finds the native side of its plugins through the package file beside its configuration. */
function packageFile() {
  const { version, dependencies } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')) as {
    version: string
    dependencies: Record<string, string>
  }
  const plugins = Object.entries(dependencies).filter(([name]) => /^(@capacitor|cordova-plugin)/.test(name))
  // The command line and both platforms take the version range of the core, so that the four stay
  // in step. They come after the plugins below, and so win if a name is there twice.
  const tools = ['cli', 'android', 'ios'].map((name) => [
    `@capacitor/${name}`,
    dependencies['@capacitor/core'],
  ])
  return {
    name: 'tulan-phone',
    version,
    private: true,
    dependencies: Object.fromEntries([...plugins, ...tools]),
  }
}

const lines = (values: string[], line: (value: string) => string) => values.map(line).join('\n')

/**
 * Android combines all `data` entries of one filter, each scheme with each host and path. The
 * app's own schemes and the web links therefore need a filter each. `attributes` brings its own
 * leading space.
 */
const intentFilter = (attributes: string, data: string) => `      <intent-filter${attributes}>
        <action android:name="android.intent.action.VIEW" />
        <category android:name="android.intent.category.DEFAULT" />
        <category android:name="android.intent.category.BROWSABLE" />
${data}
      </intent-filter>`

/**
 * The manifest adds the prefix `android.permission.`. The media and notification permissions here
 * exist from API level 33 on; the two older storage permissions stand in the manifest itself, as
 * they need a limit of 32.
 */
const androidPermissions = [
  'CAMERA',
  'RECORD_AUDIO',
  'MODIFY_AUDIO_SETTINGS',
  'POST_NOTIFICATIONS',
  'READ_MEDIA_IMAGES',
  'READ_MEDIA_VIDEO',
]
const schemeLinks = lines(schemes, (name) => `        <data android:scheme="${name}" />`)
// Only the pages: the app hands a short link to the system, which would hand it back without end.
const webLinks = [
  lines(linkHosts, (host) => `        <data android:scheme="https" android:host="${host}" />`),
  '        <data android:path="/" />',
  lines(pages, (page) => `        <data android:pathPrefix="/${page}" />`),
].join('\n')

/**
 * The XML declaration has to be the very first characters, so no line break may come before it.
 */
const androidManifest = `<?xml version="1.0" encoding="utf-8"?>
<!-- To be merged into android/app/src/main/AndroidManifest.xml. -->
<manifest xmlns:android="http://schemas.android.com/apk/res/android">
${lines(androidPermissions, (name) => `  <uses-permission android:name="android.permission.${name}" />`)}
  <uses-permission android:name="android.permission.READ_EXTERNAL_STORAGE" android:maxSdkVersion="32" />
  <uses-permission android:name="android.permission.WRITE_EXTERNAL_STORAGE" android:maxSdkVersion="32" />
  <application>
    <activity android:name=".MainActivity">
${intentFilter('', schemeLinks)}
${intentFilter(' android:autoVerify="true"', webLinks)}
    </activity>
  </application>
</manifest>
`

/**
 * `entries` must be finished XML, keys and values in turn; `target` shows up only in the remark.
 */
const propertyList = (target: string, entries: string) => `<?xml version="1.0" encoding="UTF-8"?>
<!-- To be merged into ${target}. -->
<plist version="1.0">
<dict>
${entries}
</dict>
</plist>
`
/**
 * No values give an empty array, as for the associated domains when no server is set.
 */
const strings = (values: string[]) =>
  `<array>${values.map((one) => `<string>${one}</string>`).join('')}</array>`

/**
 * iOS ends an app that reaches for the camera, the microphone or the photos without such a usage
 * text.
 */
const iosInfo = `  <key>CFBundleURLTypes</key>
  <array><dict><key>CFBundleURLSchemes</key>${strings(schemes)}</dict></array>
  <key>NSCameraUsageDescription</key><string>To add photos to records and to read QR codes.</string>
  <key>NSMicrophoneUsageDescription</key><string>To record videos with sound.</string>
  <key>NSPhotoLibraryUsageDescription</key><string>To add your photos to records.</string>
  <key>NSPhotoLibraryAddUsageDescription</key><string>To keep the photos that you take.</string>
  <key>UIFileSharingEnabled</key><true/>
  <key>LSSupportsOpeningDocumentsInPlace</key><true/>
  <key>UIBackgroundModes</key>${strings(['remote-notification'])}`

const iosEntitlements = `  <key>aps-environment</key><string>production</string>
  <key>com.apple.developer.associated-domains</key>${strings(linkHosts.map((host) => `applinks:${host}`))}`

/**
 * `JSON.stringify` leaves out undefined values: without `VITE_PHONE_APP_ID`, the configuration has
 * no `appId` at all.
 */
const json = (value: object) => `${JSON.stringify(value, null, 2)}\n`
/**
 * The keys are paths below the output folder. All contents are ready before the first write, so an
 * unreadable `package.json` leaves the folder untouched.
 */
const files = {
  'capacitor.config.json': json(capacitor),
  'package.json': json(packageFile()),
  'native/AndroidManifest.xml': androidManifest,
  'native/Info.plist': propertyList('ios/App/App/Info.plist', iosInfo),
  'native/App.entitlements': propertyList('ios/App/App/App.entitlements', iosEntitlements),
}
// This makes the output folder too, and doesn't mind if both exist. Files of the same names are
// overwritten.
mkdirSync(join(folder, 'native'), { recursive: true })
for (const [name, content] of Object.entries(files)) writeFileSync(join(folder, name), content)
