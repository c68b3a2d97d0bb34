import { clock } from '@/ui/clock'

const hex = (bytes: Uint8Array) => Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')

/** A new record id: 8 hexadecimal digits of the current second, 16 drawn at random. */
export function newRecordId(): string {
  const seconds = Math.floor(clock.now() / 1000)
  return seconds.toString(16).padStart(8, '0') + hex(crypto.getRandomValues(new Uint8Array(8)))
}
