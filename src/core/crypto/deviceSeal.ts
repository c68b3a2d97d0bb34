import { fromBase64, toBase64 } from './base64'

/** Where the device's key lives: nothing can read the key out of it, only use it. */
export interface KeyStore {
  load(): Promise<CryptoKey | undefined>
  /** Keeps the key unless another page was faster; the answer is the one that counts. */
  keep(key: CryptoKey): Promise<CryptoKey>
}

const finished = <Result>(request: IDBRequest<Result>): Promise<Result> =>
  new Promise((resolve, reject) => {
    request.addEventListener('success', () => resolve(request.result))
    request.addEventListener('error', () => reject(request.error))
  })

const keyName = 'device'

async function withKeys<Result>(
  mode: IDBTransactionMode,
  use: (keys: IDBObjectStore) => Promise<Result>,
): Promise<Result> {
  const opening = indexedDB.open('deviceKeys', 1)
  opening.addEventListener('upgradeneeded', () => opening.result.createObjectStore('keys'))
  const database = await finished(opening)
  const transaction = database.transaction('keys', mode)
  const written = new Promise((resolve, reject) => {
    transaction.addEventListener('complete', resolve)
    transaction.addEventListener('abort', () => reject(transaction.error))
  })
  try {
    const [result] = await Promise.all([use(transaction.objectStore('keys')), written])
    return result
  } finally {
    database.close()
  }
}

const indexedDbKeys: KeyStore = {
  load: () => withKeys('readonly', (keys) => finished<CryptoKey | undefined>(keys.get(keyName))),
  keep: (key) =>
    withKeys('readwrite', async (keys) => {
      const present = await finished<CryptoKey | undefined>(keys.get(keyName))
      if (!present) await finished(keys.put(key, keyName))
      return present ?? key
    }),
}

let keyStore = indexedDbKeys

export function setKeyStore(store: KeyStore): void {
  keyStore = store
}

const ivLength = 12

/** Seals a text so that only this device can read it. Fails where the browser offers no encryption. */
export async function seal(text: string): Promise<string> {
  const key = (await keyStore.load()) ?? (await keyStore.keep(await newKey()))
  const iv = crypto.getRandomValues(new Uint8Array(ivLength))
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text))
  const bytes = new Uint8Array(ivLength + sealed.byteLength)
  bytes.set(iv)
  bytes.set(new Uint8Array(sealed), ivLength)
  return toBase64(bytes)
}

const newKey = (): Promise<CryptoKey> =>
  crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])

/** Fails when the text was not sealed by this device. */
export async function unseal(sealed: string): Promise<string> {
  const key = await keyStore.load()
  if (!key) throw new Error('This device has no key')
  const bytes = fromBase64(sealed)
  const iv = bytes.subarray(0, ivLength)
  const opened = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes.subarray(ivLength))
  return new TextDecoder().decode(opened)
}
