import type { PushPayload } from '@/ui/deviceBridge'

export type Permission = 'camera' | 'microphone' | 'storage' | 'images' | 'video'

/** Addresses of the folders that the device has. */
export type Directories = Partial<
  Record<'documents' | 'externalRoot' | 'externalData' | 'externalCache' | 'data' | 'cache', string>
>

export interface BrowserWindow {
  onLoad(listener: () => void): void
  onLoadError(listener: (address: string) => void): void
  onClose(listener: () => void): void
  show(): void
  close(): void
}

/**
 * All that the bridge asks of the native app around the pages. What is optional may be missing on a device.
 *
 * @example
 * installBridge(simulatedShell())
 */
export interface PhoneShell {
  /** Resolves when the rest can be used. */
  ready(): Promise<{ platform?: string; version?: string }>
  permissions?: {
    isGranted(permission: Permission): Promise<boolean>
    /** Resolves when the user has answered. */
    request(...permissions: Permission[]): Promise<void>
  }
  push?: {
    requestPermission(): Promise<boolean>
    token(): Promise<string>
    onMessage(listener: (payload: PushPayload, isTapped: boolean) => void): void
  }
  /** Links that open the app, by one of its schemes or as web links; also the one that has started it. */
  onLink?(listener: (link: string) => void): void
  /** Puts the bar above the page, with light content on this colour. */
  styleStatusBar?(background: string): Promise<void>
  files?: {
    directories(): Promise<Directories>
    /** Replaces a file of that name; resolves with its address. */
    write(directory: string, name: string, data: Blob): Promise<string>
    /** Shows a file or a folder in another app. */
    open(address: string, type?: string): Promise<void>
  }
  camera: {
    /** An upright JPEG at full quality, as the address of its file. */
    takePicture(source: 'camera' | 'library'): Promise<string | undefined>
    read(address: string): Promise<Blob>
  }
  /** A window of the in-app browser, without address bar and toolbar. */
  openBrowser(address: string): BrowserWindow
  dialogs?: {
    alert(title: string, message: string): Promise<void>
    confirm(title: string, message: string, buttons: { yes: string; no: string }): Promise<boolean>
  }
}
