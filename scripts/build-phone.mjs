// The phone app's web folder, with the configuration of its native shell beside it: `dist-phone/`.
import { join } from 'node:path'
import { buildInto, install, mustRun } from './setup.mjs'

const folder = process.argv[2] ?? 'dist-phone'

install()
mustRun('npx', [...buildInto(join(folder, 'www')), '--mode=phone'])
mustRun('node', ['--import', 'tsx', 'scripts/phone-config.ts', folder])
console.log(`The phone app is in ${folder}/.`)
