import { constants, generateKeyPairSync, privateDecrypt } from 'node:crypto'
import { Refusal } from '../refusal.ts'
import type { Store, StoredRecord } from '../records/store.ts'

interface KeyPair extends StoredRecord {
  publicKey: string
  privateKey: string
}

/** The server's key pair for passwords on their way, made at its first start. */
export function transportKeys(store: Store): KeyPair {
  const kept = store.get<KeyPair>('#keys', 'transport')
  if (kept) return kept
  const pair = generateKeyPairSync('rsa', {
    modulusLength: 2048,
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  })
  return store.put('#keys', { _id: 'transport', ...pair })
}

/** Opens the envelope `{v, mode, credential}` that a client sealed with the public key, as Base64 text. */
export function openEnvelope(store: Store, ciphertext: string): { mode: string; credential: string } {
  try {
    const plain = privateDecrypt(
      {
        key: transportKeys(store).privateKey,
        padding: constants.RSA_PKCS1_OAEP_PADDING,
        oaepHash: 'sha256',
      },
      Buffer.from(ciphertext, 'base64'),
    )
    const { v, mode, credential } = JSON.parse(plain.toString()) as Record<string, unknown>
    if (v === 1 && typeof credential === 'string') return { mode: String(mode), credential }
  } catch {
    // An envelope sealed with another key is no better than a wrong password.
  }
  throw new Refusal(401, 'WRONG_USERNAME_OR_PASSWORD')
}
