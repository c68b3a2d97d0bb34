/*
 * Holds the texts that the bridge shows to the user and shows them through the shell's dialogs, or
 * through the window's where the shell has none. Texts in two languages are built by functions, so
 * the language is chosen when the message is needed and not when the module loads.
 */
import { storedText } from '@/core/storage'
import type { PhoneShell } from './phoneShell'

export interface Message {
  title: string
  text: string
}

// The bridge runs before any language file is there.
const isTurkish = () => (storedText('preferred_language').load() ?? navigator.language).startsWith('tr')
/**
 * The stored preference wins over the browser's language, and "tr-TR" counts as Turkish like "tr".
 */
const either = (turkish: string, english: string) => (isTurkish() ? turkish : english)

const cameraFailed = 'Fotoğraf çekme başarısız: '

export const messages = {
  noPermissions: {
    title: 'Hata',
    text: 'Gerekli izinleri talep etmek için Diagnostic eklentisi bulunamadı.',
  },
  noDirectory: {
    title: 'Dosya açılamadı',
    text: 'Cihazda dosyanın kaydedileceği dizin belirlenemedi. Lütfen uygulamayı yeniden başlatıp tekrar deneyin.',
  },
  // Used when neither the file nor its folder could be opened; the file itself is saved by then.
  // The folder comes without the storage root, such as "Android/data/app/files/".
  notOpened: (name: string, folder: string): Message => ({
    title: 'Dosya açılırken bir hata oluştu',
    text:
      `Dosyanız "${name}" olarak kaydedilmiştir. Dosyayı incelemek için lütfen SD kart içinde "${folder}" ` +
      'klasörünü açın.\nVeya dosyayı açmak için gerekli uygulamayı yukleyiniz.',
  }),
  notWritten: (name: string): Message => ({
    title: either('Dosya kaydedilemedi', 'The file could not be saved'),
    text: either(
      `"${name}" cihaza kaydedilemedi. Cihazda boş alan olduğundan emin olup tekrar deneyin.`,
      `"${name}" could not be saved. Check that the device has free space and try again.`,
    ),
  }),
  notDownloaded: (): Message => ({
    title: either('Dosya indirilemedi', 'The file could not be downloaded'),
    text: either('Bağlantınızı kontrol edip tekrar deneyin.', 'Check your connection and try again.'),
  }),
  noPicture: { title: cameraFailed, text: 'Lütfen Tekrar deneyiniz.' },
  noPictureFile: { title: cameraFailed, text: 'Lütfen bu uygulamada fotoğraf cekmeye izin veriniz.' },
  // The first address is shown as it was stored, the second is the bare origin of the link.
  otherServer: (current: string, other: string): Message => ({
    title: either('Sunucu değiştirilsin mi?', 'Change the server?'),
    text: either(
      `Uygulama şu anda ${current} sunucusuna bağlı. Bu bağlantı ise ${other} sunucusuna ait. ` +
        'Yalnızca bu sunucuya güveniyorsanız değiştirin; yeniden giriş yapmanız gerekecek.',
      `The app is connected to ${current}, but this link belongs to ${other}. ` +
        'Change only if you trust that server. You will have to sign in again.',
    ),
  }),
}

/**
 * Returns without waiting for the shell's dialog, and a dialog that fails is ignored. The window's
 * alert blocks until it is closed.
 */
export function tell({ dialogs }: PhoneShell, { title, text }: Message): void {
  if (dialogs) dialogs.alert(title, text).catch(() => {})
  else window.alert(`${title}!\n\n${text}`)
}

/**
 * A rejected dialog is passed on to the caller; setUrl in the bridge then treats the link as not
 * followed, so the server stays.
 */
export async function askToChange({ dialogs }: PhoneShell, { title, text }: Message): Promise<boolean> {
  if (!dialogs) return window.confirm(`${title}\n\n${text}`)
  return dialogs.confirm(title, text, { yes: either('Değiştir', 'Change'), no: either('Vazgeç', 'Cancel') })
}
