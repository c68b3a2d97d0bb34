import { openDialog } from '@/ui/dialogs/dialogs'

/** Lets the user scan a QR code; undefined when nothing was read. */
export async function readQrCode(): Promise<string | undefined> {
  const { default: QrCodeDialog } = await import('./QrCodeDialog.vue')
  return openDialog<string>(QrCodeDialog)
}
