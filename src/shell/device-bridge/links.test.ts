/*
 * Checks targetOf as a pure function of a link and the address of the open page, without a browser
 * or a phone. The first table covers links that lead somewhere or are already satisfied, the last
 * one links that must give undefined.
 */
import { expect, it } from 'vitest'
import { type LinkTarget, targetOf } from './links'

const app = 'https://localhost'
const server = 'https://osh.example'
const local = (path: string, more?: LinkTarget) => ({ address: app + path, isLocal: true, ...more })

// An empty target means that the page is there already. With the same query another hash is
// ignored, as for "/tokened.html?t=1#/quiz", unless the link carries a QR code. Where two codes
// follow each other, the last one counts.
it.each<[string, string, LinkTarget]>([
  ['tasmolinde://main#/employee/42', '/login.html', local('/main.html#/employee/42')],
  ['morvanel:///main.html#/employee/42', '/main.html#/', local('/main.html#/employee/42')],
  ['quillmar://./main#/employee/42', '/main.html#/employee/42', {}],
  ['tasmolinde://tokened?t=1#/start', '/tokened.html?t=1#/quiz', {}],
  ['tasmolinde://main#/task/7', '/main#/dash', local('/main#/task/7')],
  ['tasmolinde://#/task/7', '/login.html', local('/main.html#/task/7')],
  [`${server}/tokened?t=1#/qr-code/B`, '/tokened?t=1#/quiz', local('/tokened?t=1#/qr-code/B', { server })],
  ['main#/task/7', '/main.html#/', local('/main.html#/task/7')],
  [`${server}/#/task/7`, '/login.html', local('/main.html#/task/7', { server })],
  [`HTTPS://osh.example/client/login?a=1`, '/main.html', local('/login.html?a=1', { server })],
  [`${server}/login?a=1`, '/login.html?a=1', { server }],
  [`${server}/tokened?t=1#/qr-code/A`, '/main.html', local('/tokened.html?t=1#/qr-code/A', { server })],
  [`${server}/any?b=2#/qr-code/A#/qr-code/B`, '/login.html', local('/main.html#/qr-code/B', { server })],
  [`${server}/rest/s/x1`, '/main.html', { address: `${server}/rest/s/x1`, isShortLink: true, server }],
  ['//osh.example/main', '/login.html', local('/main.html', { server })],
  ['tel:112', '/main.html', { address: 'tel:112' }],
])('%s on %s', (link, here, target) => {
  expect(targetOf(link, new URL(app + here))).toEqual(target)
})

// A URL with this scheme has the origin "null", so own pages are recognized by protocol and host.
it('knows its own pages under the scheme of iOS', () => {
  expect(targetOf('tasmolinde://main#/task/7', new URL('capacitor://localhost/login.html'))?.address).toBe(
    'capacitor://localhost/main.html#/task/7',
  )
})

// The URL parser strips the space and the line break and lowers the case, so the second entry is a
// javascript: address too. After an app scheme, "//evil.example/main" would name another host,
// which is refused.
it.each([
  'javascript:alert(1)',
  ' JaVa\nScript:alert(1)',
  'data:text/html,<script>alert(1)</script>',
  `blob:${app}/main`,
  'file:///sdcard/main.html',
  'intent://main#Intent;end',
  'tasmolinde://javascript:alert(1)',
  'tasmolinde:////evil.example/main',
  'tasmolinde://_capacitor_file_/sdcard/Download/page.html',
  `${server}/_capacitor_http_interceptor_?u=https://evil.example`,
])('refuses %j', (link) => {
  expect(targetOf(link, new URL(`${app}/main.html`))).toBeUndefined()
})
