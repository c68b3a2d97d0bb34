export interface PhoneApp {
  system: 'Android' | 'iOS'
  address: string
}

const settings = import.meta.env

/** The editions that have an app of their own, with its page in the two stores. */
const stores: Record<string, [android: string, ios: string]> = {
  Tasmolinde: [settings.VITE_TASMOLINDE_ANDROID_APP, settings.VITE_TASMOLINDE_IOS_APP],
  Morvanel: [settings.VITE_MORVANEL_ANDROID_APP, settings.VITE_MORVANEL_IOS_APP],
}

export function phoneApps(applicationName = ''): PhoneApp[] {
  const addresses = Object.hasOwn(stores, applicationName) ? stores[applicationName] : undefined
  if (!addresses) return []
  const [android, ios] = addresses
  return [
    { system: 'Android', address: android },
    { system: 'iOS', address: ios },
  ]
}
