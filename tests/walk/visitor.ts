import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { type BrowserContext, type ElementHandle, expect, type Page, type Request } from '@playwright/test'
import type axeCore from 'axe-core'
import { holdStill } from '../clock.ts'
import { signIn } from '../session.ts'
import type { Params } from './hints.ts'

declare const axe: typeof axeCore
declare const tulanRouter: { go(state: string, params: Params): Promise<boolean>; state: { name: string } }

const axeSource = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')
const desktop = { width: 1440, height: 900 }
const phone = { width: 360, height: 740 }
/** Here no list has much room: so high is a laptop's window at twice its size. */
const lowHeight = 450

/** axe-core rates these below "serious", yet they are kept at zero too. */
const alsoKept = /^(landmark-|region$|empty-|aria-tooltip-name$)/

/** What makes or changes records. */
const offers: [name: string, selector: string][] = [
  ['has a form', '[data-save-button]'],
  ['has an import', '.import-page'],
  ['has a button for a new record', '[data-testid="create-button"]'],
]

const withLists = 'main :is([role=combobox], [aria-haspopup=dialog]):enabled'

/** A light page that every account may open, so that each visit enters its state anew. */
const neutralState = 'password-change'

/** Runs in the page, after so many pictures: where a field is, and its list. */
async function readField(field: Element, pictures: number) {
  while (pictures--) await new Promise(requestAnimationFrame)
  const { x, y, width, height } = field.getBoundingClientRect()
  const { value, readOnly, labels } = field as HTMLInputElement
  const isOpen = field.ariaExpanded === 'true'
  const list = isOpen && document.getElementById(field.getAttribute('aria-controls')!)
  const content = '.v-overlay__content'
  const box = list && (list.closest(content) ?? list.querySelector(content))?.getBoundingClientRect()
  const frame = (field.closest('.v-field') ?? field).getBoundingClientRect()
  return {
    ...{ x, y, width, height, value, isOpen },
    name: field.ariaLabel ?? labels?.[0]?.innerText,
    isTyped: readOnly === false,
    /** Between both; less than nothing where the list covers its field. */
    gap: box ? Math.max(box.top - frame.bottom, frame.top - box.bottom) : NaN,
  }
}

/**
 * One account's tab, which opens states without loading the page again and looks at them.
 *
 * @example
 * const visitor = await Visitor.signIn(context, 'admin')
 * if ((await visitor.open('zones', {})) === 'zones') faults.push(...(await visitor.inspect()))
 */
export class Visitor {
  private readonly running = new Set<Request>()
  private started = 0
  private refusals: { status: number; call: string }[] = []
  private readonly forms = new Set<string>()

  private constructor(readonly page: Page) {
    page.on('request', (request) => {
      // Players and the push channel keep their connections open.
      if (['media', 'eventsource'].includes(request.resourceType())) return
      if (request.url().includes('/httpatmosphere') || !request.url().startsWith('http://127.')) return
      this.running.add(request)
      this.started++
    })
    page.on('requestfinished', (request) => this.running.delete(request))
    page.on('requestfailed', (request) => this.running.delete(request))
    page.on('response', (response) => {
      if (response.status() < 400) return
      // The browser never finishes a request whose body nobody reads.
      this.running.delete(response.request())
      const call = `${response.request().method()} ${new URL(response.url()).pathname}`
      this.refusals.push({ status: response.status(), call })
    })
  }

  static async signIn(context: BrowserContext, account: string): Promise<Visitor> {
    await holdStill(context)
    const visitor = new Visitor(await context.newPage())
    await visitor.page.setViewportSize(desktop)
    await visitor.page.emulateMedia({ reducedMotion: 'reduce' })
    await signIn(visitor.page, account)
    await visitor.load()
    return visitor
  }

  /** Loads the page anew. */
  async load(): Promise<void> {
    await this.page.goto('about:blank')
    this.running.clear()
    await this.page.goto(`/main#/${neutralState}`)
    await expect.poll(() => this.page.evaluate('window.tulanRouter?.state.name')).toBeTruthy()
    await this.settle()
  }

  /** Until no request runs and the last answers are drawn without asking for more. */
  private async settle(): Promise<void> {
    const isQuiet = async () => {
      const before = this.running.size ? -1 : this.started
      const isChanging = await this.page.evaluate(async () => {
        for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
        for (const animation of document.getAnimations())
          if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish()
        return !!document.querySelector('.loading-bar')
      })
      if (this.running.size) return `waiting for ${[...this.running][0]!.url()}`
      return !isChanging && before === this.started ? 'quiet' : 'changing'
    }
    await expect.poll(isQuiet, { intervals: [50], timeout: 30_000 }).toBe('quiet')
  }

  private async go(state: string, params: Params): Promise<string> {
    // Not awaited in the page: a question may hold the navigation up.
    await this.page.evaluate(([name, values]) => void tulanRouter.go(name, values), [state, params] as const)
    await this.settle()
    return this.page.evaluate(() => tulanRouter.state.name)
  }

  private async resize(size: typeof desktop): Promise<void> {
    const { width, height } = this.page.viewportSize()!
    if (width === size.width && height === size.height) return
    await this.page.setViewportSize(size)
    await this.settle()
  }

  /** The state that is shown in the end; none when the navigation failed. */
  async open(state: string, params: Params): Promise<string | undefined> {
    const hasDialog = () => this.page.locator('dialog[open], .v-dialog.v-overlay--active').count()
    if ((await hasDialog()) || (await this.go(neutralState, {})) !== neutralState) await this.load()
    await this.resize(desktop)
    const shown = await this.go(state, params)
    return shown === neutralState && state !== neutralState ? undefined : shown
  }

  /**
   * Switches a record's page to its form as somebody does who double-clicks everything; false when it offers none, and
   * "lost" when the second click has closed it.
   */
  async edit(): Promise<boolean | 'lost'> {
    const button = this.page.locator('main [data-test-id="edit-button"]:enabled').first()
    // Narrow headers may keep it in a menu.
    if (!(await button.isVisible())) await this.resize(desktop)
    if (!(await button.isVisible())) return false
    await button.dblclick()
    await this.settle()
    // Some ask first whether a revision is to be made, and some lead to another page.
    const form = this.page.locator('[data-save-button], [role=dialog]').filter({ visible: true })
    return (await form.count()) || !(await button.isVisible()) ? true : 'lost'
  }

  /** What the page lets its visitor make or change. One without a word on it is named too. */
  async findOffers(): Promise<string[]> {
    const found = await this.page.evaluate((offers) => {
      const main = document.querySelector('main')!
      if (!main.innerText.trim()) return ['is empty']
      const isSeen = (element: Element) => element.checkVisibility()
      return offers.flatMap(([name, selector]) =>
        [...main.querySelectorAll(selector)].some(isSeen) ? name : [],
      )
    }, offers)
    // The refusal leads back, which is quicker than loading the page anew.
    const back = this.page.getByRole('dialog').getByRole('button', { name: 'Go back' })
    if (await back.isVisible()) {
      await back.click()
      await expect(this.page).toHaveURL(new RegExp(`/${neutralState}$`))
    }
    return found
  }

  /** The requests since the last call that were answered with an error. */
  takeRefusals(): { status: number; call: string }[] {
    return this.refusals.splice(0)
  }

  /** What is wrong with the page on a desktop and on a phone; it stays at the width that came last. */
  async inspect(): Promise<string[]> {
    const faults = new Set<string>()
    let onPhone: string[] = []
    const isOnPhone = this.page.viewportSize()?.width === phone.width
    for (const size of isOnPhone ? [phone, desktop] : [desktop, phone]) {
      await this.resize(size)
      if (size === phone)
        onPhone = [...(await this.sidewaysScrolling()), ...(await this.accessibility({ contrast: false }))]
      else
        for (const fault of [...(await this.shownKeys()), ...(await this.accessibility({ contrast: true }))])
          faults.add(fault)
    }
    return [...faults, ...onPhone.filter((fault) => !faults.has(fault)).map((fault) => `at 360 px: ${fault}`)]
  }

  /** Whether no page before had the same fields with lists: new and stored records mostly share their form. */
  async isNewForm(): Promise<boolean> {
    const names = await this.page.$$eval(withLists, (fields) =>
      fields.map((field) => field.ariaLabel ?? (field as HTMLInputElement).labels?.[0]?.innerText).join('\n'),
    )
    return this.forms.size < this.forms.add(names).size
  }

  /** Opens the list of each field in a low window, where the page may not move and the field stays in sight. */
  async openLists(): Promise<string[]> {
    const fields = await this.page.$$(withLists)
    if (!fields.length) return []
    await this.resize({ width: this.page.viewportSize()!.width, height: lowHeight })
    const faults: string[] = []
    for (const field of fields) {
      // A section that loads when it is reached may have moved the page once.
      const fault = (await this.openList(field)) && (await this.openList(field))
      if (fault) faults.push(fault)
    }
    return faults
  }

  private async openList(field: ElementHandle<Element>): Promise<string | undefined> {
    await field.evaluate((field) => {
      ;(document.activeElement as HTMLElement).blur()
      field.scrollIntoView({ block: 'center' })
    })
    const before = await field.evaluate(readField, 1)
    if (!before.width) return undefined
    await this.page.mouse.click(before.x + before.width / 2, before.y + before.height / 2)
    // The list finds its place in the second picture.
    const opened = await field.evaluate(readField, 3)
    if (!opened.isOpen) return undefined
    if (opened.isTyped) await this.page.keyboard.press('a')
    await this.page.keyboard.press('Escape')
    const after = await field.evaluate(readField, 1)

    const list = `the list of "${before.name}"`
    const moved = Math.round(opened.y - before.y)
    if (moved) return `${list} moves the page by ${moved} px`
    if (!(opened.gap > -1 && opened.gap < 10)) return `${list} is ${opened.gap} px from its field`
    if (after.isOpen || after.value !== before.value) return `${list} isn't closed by Escape as it was opened`
    return undefined
  }

  /** Keys that reached the page without passing through `t`. */
  private async shownKeys(): Promise<string[]> {
    const text = await this.page.evaluate(() => {
      const names = ['title', 'aria-label', 'placeholder', 'alt']
      const named = [...document.querySelectorAll(names.map((name) => `[${name}]`).join())]
      const values = named.flatMap((element) => names.map((name) => element.getAttribute(name)))
      return [document.title, document.body.innerText, ...values].join('\n')
    })
    const keys = text.match(/\b[A-Z][A-Z_]{3,}(\.[A-Z][A-Z0-9_]{2,})+\b|\{\{\w+\}\}/g) ?? []
    return keys.map((key) => `shows ${key} in place of a text`)
  }

  private sidewaysScrolling(): Promise<string[]> {
    return this.page.evaluate(() => {
      const { scrollWidth, clientWidth } = document.documentElement
      if (scrollWidth <= clientWidth) return []
      const widest = [...document.querySelectorAll('body *')].findLast(
        (element) => Math.abs(element.getBoundingClientRect().right + scrollX - scrollWidth) < 1,
      )
      return [`scrolls sideways by ${scrollWidth - clientWidth} px: ${widest?.outerHTML.slice(0, 160)}`]
    })
  }

  /** Contrast takes the longest, and the colours are the same at both widths. */
  private async accessibility({ contrast }: { contrast: boolean }): Promise<string[]> {
    if (await this.page.evaluate('!window.axe')) await this.page.evaluate(`${axeSource};0`)
    const violations = await this.page.evaluate(async (enabled) => {
      const rules = { 'color-contrast': { enabled } }
      const results = await axe.run({
        rules,
        resultTypes: ['violations'],
        selectors: false,
        iframes: false,
        preload: false,
      })
      return results.violations
    }, contrast)
    return violations
      .filter(({ id, impact }) => impact === 'serious' || impact === 'critical' || alsoKept.test(id))
      .map(({ id, help, nodes }) => `axe-core ${id} (${help}): ${nodes[0]!.html.slice(0, 200)}`)
  }
}
