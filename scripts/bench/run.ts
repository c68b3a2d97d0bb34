import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { startServer } from '../../demo-server/index.ts'
import { measurePages } from './pages.ts'
import { measureTable } from './table.ts'

const dataFolder = mkdtempSync(join(tmpdir(), 'tulan-bench-'))
const server = await startServer({ port: 0, dataFolder, distFolder: 'dist', control: true })
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM || undefined })
try {
  console.table(await measurePages(browser, server.url))
  console.table(await measureTable(browser))
} finally {
  await browser.close()
  await server.close()
  rmSync(dataFolder, { recursive: true, force: true })
}
