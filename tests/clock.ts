import type { Browser, BrowserContext, BrowserContextOptions } from '@playwright/test'

/** In the time zone of server, tests and browser alike. */
process.env.TZ = 'Europe/Istanbul'
/** Every run begins in this moment, so that tests may type dates; `TEST_DAY` names another one. */
const start = process.env.TEST_DAY ?? '2026-12-28T10:00'
/** The environment hands it on to the workers, which begin later. */
const ahead = Number((process.env.CLOCK_AHEAD ??= String(Date.parse(start) - Date.now())))
if (Number.isNaN(ahead)) throw new Error(`TEST_DAY is no date: ${start}`)

/** Timers stay as they are. The browser gets this function as text, and some windows get it twice. */
function moveDate(ahead: number): void {
  const real = ((globalThis as { realDate?: DateConstructor }).realDate ??= Date)
  const now = () => real.now() + ahead
  globalThis.Date = new Proxy(real, {
    apply: () => new real(now()).toString(),
    construct: (_, values, created) => Reflect.construct(real, values.length ? values : [now()], created),
    get: (_, name) => (name === 'now' ? now : Reflect.get(real, name)),
  })
}

export const moveClock = (): void => moveDate(ahead)
/** For the service worker, whose script comes from the server. */
export const clockScript = `(${moveDate})(${ahead});`

/**
 * Pages begin on the tests' day. Transitions and animations end at once: they cost a fifth of a flow's time, and tests
 * would meet their middle.
 */
export async function holdStill(context: BrowserContext): Promise<void> {
  await context.addInitScript(moveDate, ahead)
  await context.addInitScript(() => {
    const still = new CSSStyleSheet()
    still.replaceSync('*, ::before, ::after { transition: none !important; animation: none !important }')
    document.adoptedStyleSheets = [...document.adoptedStyleSheets, still]
  })
}

/** The browser for code that opens contexts by itself. */
export const heldStill = (browser: Browser): Browser =>
  Object.create(browser, {
    newContext: {
      async value(settings?: BrowserContextOptions) {
        const context = await browser.newContext(settings)
        await holdStill(context)
        return context
      },
    },
  }) as Browser
