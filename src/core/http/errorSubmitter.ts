/*
 * Posts a failed request back to the server, once a pause is over and the user promise has
 * resolved, without parameters and body where these hold a password or concern health.
 */
import { clock } from '@/ui/clock'
import { isAboutHealth, sendsPassword } from './calls'
import type { ReportedFailure } from './errorHandler'
import { myrest } from './myrest'
import { session } from './hooks'

const delay = 2000

/** Reports a failed request to the server; answers what the server says to it. */
export async function errorSubmitter({ errorRequest, serverError }: ReportedFailure): Promise<unknown> {
  await clock.wait(delay)
  // A rejected promise ends the report here, before anything is sent.
  await session.user
  const { url, data: body } = errorRequest
  const isSecret = sendsPassword(url, body) || isAboutHealth(url)
  const request = isSecret ? { ...errorRequest, params: undefined, data: undefined } : errorRequest
  const data = { errorRequest: request, url: location.href, serverError }
  return (await myrest({ method: 'POST', root: 'tulan', segments: ['error'], data })).data
}
