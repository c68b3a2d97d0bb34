/*
 * Decides whether a password can travel encrypted and builds the sign-in fields for it.
 * `shouldUseTransport` comes first: its type guard supplies the key that
 * `buildEncryptedPasswordParams` passes to `encryptCredential`. Failures of decoding, import or
 * encryption reject; there is no fallback to the plain fields here.
 */
import type { AppInfo } from '@/core/page'
import { fromBase64, toBase64 } from '@/core/crypto/base64'
import { loginParams, type LoginData, type LoginParams } from './loginData'

export const TRANSPORT_RSA_OAEP_V1 = 'RSA_OAEP_V1'

interface UsableTransport {
  enabled: true
  publicKeyPem: string
}

/** Whether the server wants the credential encrypted and this page can do so. */
export const shouldUseTransport = (transport: AppInfo['transport']): transport is UsableTransport =>
  transport?.enabled === true &&
  Boolean(transport.publicKeyPem) &&
  isSecureContext &&
  typeof crypto.subtle?.importKey === 'function' &&
  typeof crypto.subtle.encrypt === 'function'

export interface CredentialToEncrypt {
  publicKeyPem: string
  mode: 'PLAIN' | 'MD5'
  /** The password in the form that `mode` names. */
  credential: string
}

/** The credential in its envelope, encrypted for the server; Base64 text. */
export async function encryptCredential(options: CredentialToEncrypt): Promise<string> {
  const { publicKeyPem, mode, credential } = options
  // Drops the PEM header, footer and line breaks, leaving the Base64 of the DER key that 'spki'
  // expects.
  const keyBytes = fromBase64(publicKeyPem.replace(/-----[^-]+-----|\s/g, ''))
  const algorithm = { name: 'RSA-OAEP', hash: 'SHA-256' }
  const key = await crypto.subtle.importKey('spki', keyBytes, algorithm, false, ['encrypt'])
  const envelope = JSON.stringify({ v: 1, mode, credential })
  // OAEP with SHA-256 limits the envelope: a 2048-bit key takes 256 - 2 * 32 - 2 = 190 bytes.
  return toBase64(await crypto.subtle.encrypt(algorithm, key, new TextEncoder().encode(envelope)))
}

export interface EncryptedPasswordOptions {
  loginData: LoginData
  password: string
  authenticationType: AppInfo['authenticationType']
  transport: UsableTransport
}

/**
 * `password` must already be in the form that the authentication type asks for: `mode` only labels
 * it, nothing is hashed here.
 */
export async function buildEncryptedPasswordParams(options: EncryptedPasswordOptions): Promise<LoginParams> {
  const { loginData, password, authenticationType, transport } = options
  const encrypted = await encryptCredential({
    publicKeyPem: transport.publicKeyPem,
    mode: authenticationType === 'LDAP' ? 'PLAIN' : 'MD5',
    credential: password,
  })
  return loginParams(loginData, encrypted, TRANSPORT_RSA_OAEP_V1)
}
