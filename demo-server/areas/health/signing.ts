/*
 * Decides who may sign and which records are ready for it, and answers the questions about the
 * signing application. Other areas call demandSignature before they sign, or demandCompletion
 * where the state of the record is all that counts. Both return nothing and signal a refusal by
 * throwing a 409.
 */
import { defineArea } from '../../areas.ts'
import type { User } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'

/** Who reports health records or trainings has the signing application on the computer. */
const canSign = ({ managingRoles }: User) =>
  managingRoles.some((role) => ['DOCTOR', 'SAFETY_SPECIALIST'].includes(role))

/** Before anything is signed. */
export function demandSignature({ user }: Records, record?: StoredRecord): void {
  // The signer is checked before the record, so a user without a signing role gets
  // SIGNER_NOT_READY even if the record is unfinished too.
  if (!canSign(user)) throw new Refusal(409, 'SIGNER_NOT_READY')
  demandCompletion(record)
}

export function demandCompletion(record?: StoredRecord): void {
  // Calling without a record passes.
  if (record && record.state !== 'COMPLETED') throw new Refusal(409, 'RECORD_NOT_COMPLETED')
}

export default defineArea({
  routes(app) {
    app.get('/tulan/user/velsign/check-signature-client', (c) => c.json({ ready: canSign(c.var.user) }))
    app.get('/tulan-status/velsign/version/latest', (c) => c.json('4.2.1'))
    app.get('/tulan-status/velsign-download-url', (c) => {
      // The path is absolute, so just the origin of the request is kept and the links work on
      // whichever host and port was called.
      const address = (file: string) => new URL(`/rest/tulan-status/velsign/files/${file}`, c.req.url).href
      return c.json({ windowsPath: address('VelSign-4.2.1.exe'), osxPath: address('VelSign-4.2.1.dmg') })
    })
    // There is nothing to install here: the stand-in signs by itself.
    app.get('/tulan-status/velsign/files/:file', (c) => {
      // Encoding keeps quotes and line breaks in the name from breaking the header.
      c.header('Content-Disposition', `attachment; filename="${encodeURIComponent(c.req.param('file'))}"`)
      return c.body('VelSign 4.2.1\n', 200, { 'Content-Type': 'application/octet-stream' })
    })
  },
})
