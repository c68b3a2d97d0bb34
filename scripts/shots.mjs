// Screenshots of pages at a desktop's and a phone's width, from a fresh build with sample data.
import { runWithBuild } from './setup.mjs'

runWithBuild('scripts/take-shots.ts')
