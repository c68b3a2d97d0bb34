import { createHash, randomBytes } from 'node:crypto'

/** 8 hexadecimal digits of the current second, 16 drawn at random. */
export const newRecordId = (): string =>
  Math.floor(Date.now() / 1000)
    .toString(16)
    .padStart(8, '0') + randomBytes(8).toString('hex')

/** The same id for the same name at every start. */
export const namedRecordId = (name: string): string =>
  createHash('sha256').update(name).digest('hex').slice(0, 24)
