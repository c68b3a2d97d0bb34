// Screenshots of pages at a desktop's and a phone's width, from a fresh build with sample data.
import { runWithBrowser } from './setup.mjs'

runWithBrowser('scripts/take-shots.ts')
