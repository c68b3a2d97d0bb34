/*
 * Checks how the login page reads its address: flags and OAuth results from the query and the hash
 * route, the user data a provider sends along, and the route that replaces an unknown one.
 */
import { expect, it } from 'vitest'
import { fallbackRoute, readPageParameters } from './pageParameters'

const base64 = (text: string) => Buffer.from(text).toString('base64')
/**
 * Letters of two bytes show whether the text is decoded as UTF-8. The JSON has 46 bytes, so its
 * Base64 ends in "==", which must survive the splitting of pairs at "=", while the base64url form
 * has no padding.
 */
const user = { givenName: 'Şükrü', surname: 'Öğüt?>' }

it.each([
  ['', {}],
  ['?newAccount', { newAccount: true }],
  ['#/?newAccount=true', { newAccount: true }],
  ['?sessionEnded=true#/?newAccount', { sessionEnded: true, newAccount: true }],
  ['?oauthLoginUnsuccessful=GOOGLE', { oauthLoginUnsuccessful: 'GOOGLE' }],
  [
    '?oauthRegisterUnsuccessful=true&reason=WRONG_USERNAME_OR_PASSWORD',
    { oauthRegisterUnsuccessful: 'true', oauthRegisterUnsuccessfulReason: 'WRONG_USERNAME_OR_PASSWORD' },
  ],
  ['?reason=expired', {}],
])('reads %s', (query, parameters) => {
  // toEqual treats a property that is undefined like one that is absent, so a reason that was not
  // given needs no entry in the table.
  expect(readPageParameters(`https://ohs.example/login${query}`)).toEqual(parameters)
})

it.each([
  ['as it is', base64(JSON.stringify(user)), user],
  ['encoded', encodeURIComponent(base64(JSON.stringify(user))), user],
  ['for addresses', Buffer.from(JSON.stringify(user)).toString('base64url'), user],
  ['missing', undefined, undefined],
  ['no Base64', '%%%', undefined],
  ['no JSON', base64('{"name":'), undefined],
  ['no UTF-8', Buffer.from([0x22, 0xff, 0x22]).toString('base64'), undefined],
])('takes a provider’s user data that is %s', (_how, text, userInfo) => {
  const query = `createManagingEntity&serviceId=7&oauthProvider=GOOGLE${text ? `&userInfo=${text}` : ''}`
  const { createManagingEntity } = readPageParameters(`https://ohs.example/login?${query}`)
  // Unreadable user data costs only userInfo; the service id and the provider must still arrive.
  expect(createManagingEntity).toEqual({ serviceId: '7', oauthProvider: 'GOOGLE', userInfo })
})

// Undefined means that the route may stay. An unknown route leads to the start, or to the new
// account if the address asks for one anywhere, even before the hash.
it.each([
  ['/login', undefined],
  ['/login#/', undefined],
  ['/login#/?newAccount=true', undefined],
  ['/login#/incidents', '#/'],
  ['/login?newAccount#/incidents', '#/?newAccount=true'],
])('leads %s to the route %s', (address, route) => {
  expect(fallbackRoute(`https://ohs.example${address}`)).toBe(route)
})
