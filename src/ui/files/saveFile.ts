import { clock } from '../clock'

interface WindowOfPhoneApp extends Window {
  deviceBridge?: { writeFile(name: string, data: Blob, type: string): void }
}

/** Downloads a file; the phone app stores and opens it. */
export function saveFile(file: File): void {
  const { deviceBridge } = window as WindowOfPhoneApp
  if (deviceBridge) return deviceBridge.writeFile(file.name, file, file.type)
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = file.name
  link.click()
  clock.after(1000, () => URL.revokeObjectURL(link.href))
}
