import { clock } from '../clock'

/** Downloads a file; the phone app stores and opens it. */
export function saveFile(file: File): void {
  const { deviceBridge } = window
  if (deviceBridge) return deviceBridge.writeFile(file.name, file, file.type)
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = file.name
  link.click()
  clock.after(1000, () => URL.revokeObjectURL(link.href))
}
