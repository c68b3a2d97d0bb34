/*
 * Runs a script in a child Node process and shares its JSON through a temporary file, whose path
 * in `WALK_STATES` is inherited by processes started later.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { PageState } from '../../scripts/names/client.ts'

/** The router's states. The runner finds them once, and its workers read what it found. */
export function readStates(): PageState[] {
  if (!process.env.WALK_STATES) {
    const folder = mkdtempSync(join(tmpdir(), 'tulan-walk-'))
    // Registered only where the folder was made, so a process that merely reads never deletes it.
    process.once('exit', () => rmSync(folder, { recursive: true, force: true }))
    const states = execFileSync(process.execPath, ['--import', 'tsx', 'scripts/names/printStates.ts'], {
      maxBuffer: Infinity,
      env: { ...process.env, NODE_OPTIONS: '' },
    })
    process.env.WALK_STATES = join(folder, 'states.json')
    writeFileSync(process.env.WALK_STATES, states)
  }
  return JSON.parse(readFileSync(process.env.WALK_STATES, 'utf8'))
}
