import { h } from 'vue'
import type { IconAliases, IconSet } from 'vuetify'
import { aliases as kitAliases, fa } from 'vuetify/iconsets/fa'
import { substitutes } from './substituteIcons'

/** A build has only the icons that the sources name; the development server has all. */
const builtNames: string | undefined = import.meta.env.BUILT_ICONS
const built = builtNames ? new Set(builtNames.split(' ')) : undefined

/**
 * The classes of an icon: records name it bare ("fa-bell"), the font needs its family beside it. A name that
 * only the server knows loads the complete set.
 *
 * @example
 * iconClass('fa-bell') // 'fas fa-bell'
 */
export function iconClass(name: string): string {
  const known = name.replace(/fa-[\w-]+/g, (icon) => substitutes[icon] ?? icon)
  if (built && known.match(/fa-[\w-]+/g)?.some((icon) => !built.has(icon)))
    import('./allIcons.css').catch((error) => console.warn('Some icons are not shown.', error))
  return /(^|\s)fa[srb]?(\s|$)/.test(known) ? known : `fas ${known}`
}

export const icons: IconSet = {
  component: (props) => h(fa.component, { ...props, icon: iconClass(String(props.icon ?? '')) }),
}

export const aliases: IconAliases = {
  ...kitAliases,
  success: 'fa-circle-check',
  info: 'fa-circle-info',
  warning: 'fa-triangle-exclamation',
  error: 'fa-circle-exclamation',
}
