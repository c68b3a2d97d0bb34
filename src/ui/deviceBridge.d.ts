/** A push message as the phone's messaging service delivers it: its data, also spread at the top. */
export interface PushPayload {
  data?: string | Record<string, unknown>
  [member: string]: unknown
}

/** The `detail` of a "message" event of the bridge. */
export interface PushMessageDetail {
  payload: PushPayload
  /** The user tapped its notification; false when it arrived while the app was in front. */
  clickNotification: boolean
}

export type Link = string | { url?: string } | undefined

/**
 * What the phone app offers to the pages (`shell/device-bridge/`); a browser has none.
 *
 * @example
 * if (window.deviceBridge) window.deviceBridge.writeUrl(address)
 */
export interface DeviceBridge {
  initialize(): void
  /** Stores a file and opens it, or its folder; tells the user when that fails. `inline` has no effect. */
  writeFile(name: string, data: Blob, type: string, inline?: boolean, openAfter?: boolean): void
  /** Downloads a file, then stores and opens it. */
  writeUrl(address: string, inline?: boolean): void
  b64toBlob(base64: string, type: string): Blob
  /** From the camera, or from the photo library for any other source. */
  getCameraPicture(take: (pictures: Blob[]) => void, source?: string): void
  redirectWithOauth(answer: { data: unknown }, restBase: string, provider?: string): void
  getIsIos(): boolean
  getIsAndroid(): boolean
  /** Announces push messages as "message" events. A tap that nobody has heard waits for the first listener. */
  eventEmitter: EventTarget
  handleOpenURL(link: Link): void
  setUrl(link: Link): void
}

declare global {
  interface Window {
    deviceBridge?: DeviceBridge
    /** For the phone shell, when a link opens the app. */
    handleOpenURL?(link: string): void
  }
}
