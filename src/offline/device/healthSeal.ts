import { seal, unseal } from '@/core/crypto/deviceSeal'
import { isAboutHealth, isRecord } from '@/core/http/calls'

const name = 'sealedHealthData'

/** What the device keeps of a call's data: sealed, when they are about somebody's health. */
export const sealedData = async (url: string, data: unknown): Promise<unknown> =>
  isAboutHealth(url) && data !== undefined ? { [name]: await seal(JSON.stringify(data)) } : data

/** Rejects for data that this device can no longer read. */
export const openedData = async (data: unknown): Promise<unknown> =>
  isRecord(data) && typeof data[name] === 'string' ? JSON.parse(await unseal(data[name])) : data
