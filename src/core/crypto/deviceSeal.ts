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

const newKey = (): Promise<CryptoKey> =>
  crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])

/** Seals bytes so that only this device can read them. Fails where the browser offers no encryption. */
export async function sealBytes(content: BufferSource): Promise<Uint8Array<ArrayBuffer>> {
  const key = (await keyStore.load()) ?? (await keyStore.keep(await newKey()))
  const iv = crypto.getRandomValues(new Uint8Array(ivLength))
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, content)
  const bytes = new Uint8Array(ivLength + sealed.byteLength)
  bytes.set(iv)
  bytes.set(new Uint8Array(sealed), ivLength)
  return bytes
}

/** Fails when they were not sealed by this device. */
export async function unsealBytes(bytes: Uint8Array<ArrayBuffer>): Promise<ArrayBuffer> {
  const key = await keyStore.load()
  if (!key) throw new Error('This device has no key')
  const iv = bytes.subarray(0, ivLength)
  return crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes.subarray(ivLength))
}

export const seal = async (text: string): Promise<string> =>
  toBase64(await sealBytes(new TextEncoder().encode(text)))

export const unseal = async (sealed: string): Promise<string> =>
  new TextDecoder().decode(await unsealBytes(fromBase64(sealed)))
