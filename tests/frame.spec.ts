/*
 * Drives the client's frame in a browser: the search over pages and records, the choice of
 * language, the menu on a phone and the steps back through the history. The tests sign in first,
 * open an address under /main and then check what is seen and which address results. The long
 * search test carries its state from step to step, such as the address of a zone and the text left
 * in the search field, so its steps can't be reordered.
 */
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

test('finds pages and records by name, and a record by its code', async ({ page }) => {
  await signIn(page, 'admin')
  await page.goto('/main')
  await page.getByRole('heading', { name: 'Cockpit', level: 1 }).waitFor()
  await page.keyboard.press('/')
  await page.keyboard.type('employee li')
  await page.getByRole('link', { name: 'Employee list' }).click()
  await expect(page).toHaveURL(/#\/list\/employees$/)

  await page.keyboard.press('/')
  await page.keyboard.type('ZON-0101')
  const results = page.getByRole('region', { name: 'Search results' })
  await results.getByRole('link').waitFor()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  // ZON-0101 has a hyphen, which \w doesn't match, so the address must end in something other than
  // the code.
  await expect(page).toHaveURL(/#\/zone\/\w+$/)
  await expect(results).toBeHidden()
  await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeVisible()
  // Kept for the end of the test, where the address with the code has to lead to the same place.
  const zone = page.url()

  await page.keyboard.press('/')
  await page.keyboard.type('Hülya Köseoğlu')
  const namesakes = results.getByRole('listitem').filter({ hasText: /\d{4} · Mavikum Tersanecilik/ })
  // The count is awaited first because allInnerTexts takes what is there at once. Two different
  // texts then show that the namesakes can be told apart.
  await expect(namesakes).toHaveCount(2)
  expect(new Set(await namesakes.allInnerTexts()).size).toBe(2)
  await page.keyboard.press('Escape')

  // A passage of another site may mark words, and does nothing else to the page.
  const original =
    'A <em data-action="x">fall</em><br><style>main { display: none }</style><a style="inset: 0">from <b>height</b></a>'
  const entities = [{ name: 'Report', url: 'https://reports.example', highlightedContent: [{ original }] }]
  // The answer is made up here, so the markup in the passage is known exactly.
  await page.route('**/search-everywhere/query', (route) =>
    route.fulfill({ json: [{ _class: '.NamedElasticSearchResult', name: 'Documents', entities }] }),
  )
  await page.keyboard.type('height')
  // Only the rendered text turns the line break into white space; the plain text content would
  // read "A fallfrom height".
  await expect(results.locator('.snippet')).toHaveText('A fall from height', { useInnerText: true })
  // The emphasis loses its attribute, the style element goes with its content, and the link leaves
  // only what it held.
  expect(await results.locator('.snippet').innerHTML()).toBe('A <em>fall</em><br>from <b>height</b>')
  await page.unroute('**/search-everywhere/query')
  // Also from beyond the last result.
  await results.getByRole('link').last().press('Tab')
  // The typing that follows has no slash before it, so the search field must get the focus back,
  // and be empty, since the list later shows exactly "kaya".
  await page.keyboard.press('Escape')

  // Only the first ones are shown here; the list has the others, whatever was left in it.
  await page.keyboard.type('kaya')
  const employees = results.locator('section', {
    has: page.getByRole('heading', { name: 'Employees (10+)' }),
  })
  await employees.getByRole('link', { name: 'Show all in the list' }).click()
  await expect(page).toHaveURL(/#\/list\/employees$/)
  await expect(page.getByPlaceholder('Search in this list')).toHaveValue('kaya')
  await expect(page.getByText(/^1–10 of \d\d$/)).toBeVisible()

  await page.goto('/main#/help')
  await expect(page.getByRole('heading', { name: 'Help', level: 1 })).toBeVisible()
  await page.goto('/main#/qr-code/ZON-0101')
  await expect(page).toHaveURL(zone)
  await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeVisible()
  // One step back reaches the help page, so the address with the code must not stay in the
  // history.
  await page.goBack()
  await expect(page).toHaveURL(/#\/help$/)
})

test('speaks the language that the user chooses, unless the server refuses it', async ({ page, server }) => {
  await signIn(page, 'plant')
  await page.goto('/main')
  const choose = async (name: string) => {
    // The button is looked up under both names because this runs before and after the language has
    // changed.
    await page.getByRole('button', { name: /^(Language|Dil seçimi)$/ }).click()
    await page.getByText(name).click()
  }
  // The rule holds for one request, so the first choice is refused and the same choice made again
  // goes through.
  server.control.addRule({ path: '*/update-language', status: 500, times: 1 })
  await choose('TÜRKÇE')
  const refusal = page.getByRole('alert').filter({ hasText: 'The server could not complete the request.' })
  await refusal.getByRole('button').click()
  await choose('TÜRKÇE')
  await expect(page.getByRole('heading', { name: 'Kokpit', level: 1 })).toBeVisible()
  await choose('ENGLISH')
  await expect(page.getByRole('heading', { name: 'Cockpit', level: 1 })).toBeVisible()
})

test('fits a phone, where the menu comes over the page', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, 'plant')
  await page.goto('/main#/tasks')
  await page.getByRole('heading', { name: 'Tasks', level: 1 }).waitFor()
  // The scroll width grows beyond the window's 360 pixels as soon as anything sticks out sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(360)

  const menu = page.getByRole('navigation', { name: 'Menu' })
  await expect(menu).not.toBeInViewport()
  await page.getByRole('button', { name: 'Menu' }).click()
  await menu.getByRole('link', { name: 'Cockpit' }).last().click()
  await expect(page.getByRole('heading', { name: 'Cockpit', level: 1 })).toBeVisible()
  await expect(menu).not.toBeInViewport()
})

test('a busy page, which hears of two steps back at once, follows both', async ({ page }) => {
  await signIn(page, 'admin')
  const title = (name: string) => page.getByRole('heading', { name, level: 1, exact: true })
  // Leaves three entries in the history, so two steps back from Locations must end at Help, and at
  // Zones if one of them is lost.
  for (const [address, name] of [
    ['help', 'Help'],
    ['list/zones', 'Zones'],
    ['list/locations', 'Locations'],
  ] as const) {
    await page.goto(`/main#/${address}`)
    await title(name).waitFor()
  }
  // The steps back are carried out after the script returns. The loop in the timer then holds the
  // page for 300 ms, so it can't deal with the first step before the second is asked for.
  await page.evaluate(() => {
    history.back()
    history.back()
    setTimeout(() => {
      const end = performance.now() + 300
      while (performance.now() < end);
    })
  })
  await expect(title('Help')).toBeVisible()
  await expect(page).toHaveURL(/#\/help$/)
})
