/*
 * Lets a course writer share a published course with one employee through a link that carries a
 * token. The POST route checks the right, the body and the course, calls the person to the course
 * and then issues the token. The GET route draws the same link as a QR code for a token that leads
 * to a person.
 */
import { encodeQR } from 'qr'
import { defineArea } from '../../areas.ts'
import { forbidden, notFound, Refusal } from '../../refusal.ts'
import { issueToken, personBehind } from '../../session/contentTokens.ts'
import { callToCourse } from '../training-content/requiredTrainings.ts'

/** The link under which one employee takes their courses without an account. */
const linkOf = (requestUrl: string, token: string) =>
  `${new URL(requestUrl).origin}/tokened#/employee-training/${token}`

/** Who writes courses may share those of others too. */
const sharingRights = [
  'LMS_COURSE_MODIFY_CREATEDBY_SELF',
  'LMS_COURSE_MODIFY_CREATEDBY_ALL',
  'LMS_COURSE_ALL',
]

/**
 * All fields are optional because the body is parsed but not validated; the route checks them
 * itself.
 */
interface WantedToken {
  object?: string
  tokenType?: string
  validUntil?: number
}

export default defineArea({
  routes(app, { store }) {
    app.post('/tulan/lms-course/:id/trainee-tokened-share-url', async (c) => {
      const { records } = c.var
      const course = records.get('lms-course', c.req.param('id'))
      if (!sharingRights.some((right) => records.holds(right))) throw forbidden()
      const { object, tokenType, validUntil } = await c.req.json<WantedToken>()
      const expires = Number(validUntil)
      // Written as a negated comparison so that NaN, which a missing validUntil turns into, is
      // refused as well; expires <= Date.now() would let it pass.
      if (tokenType !== 'EMPLOYEE_TRAINING' || !(expires > Date.now()))
        throw new Refusal(400, 'MALFORMED_REQUEST')
      const person = records.get('employee', String(object))
      if (course.state !== 'Published' || course.archived || person.ownerId !== course.ownerId)
        throw new Refusal(409, 'OPERATION_NOT_ALLOWED')
      // The token names the person but no course, so the course has to be tied to the person here.
      callToCourse(store, course._id, person._id)
      const token = issueToken(store, { type: 'EMPLOYEE_TRAINING', person, expires })
      return c.json({ redirectUrl: linkOf(c.req.url, token), generatedUrl: token })
    })

    app.get('/s/qr-code/:code', (c) => {
      const code = c.req.param('code')
      // An unknown code gets a 404 instead of a picture of a dead link.
      if (!personBehind(store, code)) throw notFound()
      return c.body(encodeQR(linkOf(c.req.url, code), 'svg'), 200, { 'Content-Type': 'image/svg+xml' })
    })
  },
})
