// What the TypeScript files use of `setup.mjs`, which has to run before any package is installed.
import type { parseArgs, ParseArgsConfig } from 'node:util'

export function refuse(message: string): never
export function readCommandLine<Config extends ParseArgsConfig>(
  config: Config,
): ReturnType<typeof parseArgs<Config>>
export function readNumber(name: string, text: string, limits?: { from?: number; to?: number }): number
export function mustRun(command: string, parameters: string[], env?: Record<string, string>): void
export function buildInto(folder: string): string[]
