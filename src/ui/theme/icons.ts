import { h } from 'vue'
import type { IconAliases, IconSet } from 'vuetify'
import { aliases as kitAliases, fa } from 'vuetify/iconsets/fa'

/** Names in the data that the free font does not have, and what it shows for them. */
const substitutes: Record<string, string> = {
  'fa-ball-pile': 'fa-cubes-stacked',
  'fa-calendar-edit': 'fa-calendar-days',
  'fa-car-bus': 'fa-van-shuttle',
  'fa-chair-office': 'fa-chair',
  'fa-clipboard-list-check': 'fa-clipboard-check',
  'fa-clock-o': 'fa-clock',
  'fa-dolly-flatbed-alt': 'fa-cart-flatbed',
  'fa-forklift': 'fa-truck-ramp-box',
  'fa-function': 'fa-square-root-variable',
  'fa-hand-pointer-o': 'fa-hand-pointer',
  'fa-hospital-o': 'fa-hospital',
  'fa-house-return': 'fa-house-chimney',
  'fa-siren-on': 'fa-bullhorn',
  'fa-sword': 'fa-bolt',
  'fa-traffic-cone': 'fa-road-barrier',
  'fa-traffic-light-stop': 'fa-traffic-light',
  'fa-user-hard-hat': 'fa-helmet-safety',
  'fa-users-class': 'fa-chalkboard-user',
  'fa-warehouse-alt': 'fa-warehouse',
}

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
