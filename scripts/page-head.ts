import type { Plugin } from 'vite'

/** One content-security policy for all pages: own origin plus the origins that a setting names. */
export function policy(domains: string, development = false): string {
  const named = domains.trim() ? ` ${domains.trim()}` : ''
  return [
    `default-src 'self'`,
    `script-src 'self'`,
    // Components set their measures as inline styles.
    `style-src 'self' 'unsafe-inline'`,
    `font-src 'self' data:`,
    `img-src 'self' data: blob:${named}`,
    `media-src 'self' data: blob:${named}`,
    `connect-src 'self' data: blob:${named}${development ? ' ws:' : ''}`,
    `frame-src 'self' blob:${named}`,
    `worker-src 'self' blob:`,
    `child-src 'self' blob:`,
    `object-src 'none'`,
    `base-uri 'self'`,
    `form-action 'self'`,
  ].join('; ')
}

/** Where the services are that a setting names by their full addresses, which may have places such as {s}. */
export const originsOf = (...addresses: (string | undefined)[]): string =>
  addresses
    .filter((address) => /^https?:/.test(address ?? ''))
    .map((address) => new URL(address!.replaceAll(/\{s\}/g, '*')).origin)
    .join(' ')

/** Before any style sheet, whatever order the pages import them in. */
const layers =
  '@layer vuetify-core, tulan-base, vuetify-components, vuetify-overrides, tulan-overrides, vuetify-utilities, vuetify-final;'
/** Until the theme is there, so that no page begins with a white flash. */
const background = 'html { background: #f6f7f9 }'

/** Whoever sees badly zooms in; only the phone app keeps its size, as other apps do. */
const viewport = (isPhone: boolean) =>
  `width=device-width, initial-scale=1, viewport-fit=cover${isPhone ? ', maximum-scale=1, user-scalable=no' : ''}`

/** What the heads of all pages share: the policy, the viewport, the order of the style layers and the first colour. */
export function pageHead(domains: string, development: boolean, isPhone = false): Plugin {
  return {
    name: 'tulan-page-head',
    transformIndexHtml: () => [
      { tag: 'meta', attrs: { charset: 'utf-8' }, injectTo: 'head-prepend' },
      {
        tag: 'meta',
        attrs: { 'http-equiv': 'Content-Security-Policy', content: policy(domains, development) },
        injectTo: 'head-prepend',
      },
      { tag: 'meta', attrs: { name: 'viewport', content: viewport(isPhone) }, injectTo: 'head-prepend' },
      { tag: 'style', children: layers + background, injectTo: 'head-prepend' },
    ],
  }
}
