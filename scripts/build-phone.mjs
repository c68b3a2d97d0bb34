// The phone app's web folder, with the configuration of its native shell beside it: `dist-phone/`.
import { join } from 'node:path'
import { buildInto, install, mustRun, readCommandLine } from './setup.mjs'

const [folder = 'dist-phone'] = readCommandLine({ allowPositionals: true }).positionals

install()
mustRun('npx', [...buildInto(join(folder, 'www')), '--mode=phone'])
mustRun('node', ['--import', 'tsx', 'scripts/phone-config.ts', folder])
console.log(`The phone app is in ${folder}/.`)
