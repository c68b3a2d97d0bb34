import { readFileSync } from 'node:fs'
import { substitutes } from '../../src/ui/theme/substituteIcons.ts'

interface Icon {
  aliases?: { names?: string[] }
  familyStylesByLicense: { free: { style: string }[] }
}

const font = 'node_modules/@fortawesome/fontawesome-free'
const icons = JSON.parse(readFileSync(`${font}/metadata/icon-families.json`, 'utf8')) as Record<string, Icon>
/** The styles in which the font draws an icon, by all its names. */
const styles = new Map(
  Object.entries(icons).flatMap(([id, { aliases, familyStylesByLicense }]) =>
    [id, ...(aliases?.names ?? [])].map((name): [string, string[]] => [
      `fa-${name}`,
      familyStylesByLicense.free.map(({ style }) => style),
    ]),
  ),
)
/** Sizes, turns and the like. */
const modifiers = new Set(
  readFileSync(`${font}/css/fontawesome.css`, 'utf8')
    .match(/\.fa-[a-z\d-]+/g)!
    .map((name) => name.slice(1))
    .filter((name) => !styles.has(name)),
)
const styleOf: Record<string, string> = { far: 'regular', fab: 'brands' }

/** Icons that would stay invisible: misspelt ones, and those that the font has in another style only. */
export function missingIcons(content: string): string[] {
  const named = content.matchAll(/(?:\b(fa[sbr]) )?(?<![\w/-])(fa-[a-z\d]+(?:-[a-z\d]+)*)/g)
  return [...named].flatMap(([all, family = '', name = '']) => {
    const icon = substitutes[name] ?? name
    const isThere = modifiers.has(icon) || styles.get(icon)?.includes(styleOf[family] ?? 'solid')
    return isThere ? [] : all
  })
}
