import { page } from '@/core/page'
import type { Cell, RenderType } from '@/framework/renderers/rendererService'
import { html } from '@/ui/html'
import { iconClass } from '@/ui/theme/icons'
import { t } from '@/ui/translate'

/** Without decimals. */
export const wholeMoney = (amount: number): string =>
  amount.toLocaleString(page.currentLocale, { maximumFractionDigits: 0 })

/** Empty when the amount isn't known. */
export const moneyCell = (amount: number | undefined, type: RenderType): Cell =>
  type === 'display' && amount !== undefined
    ? html`<i class="${iconClass(t('CURRENCY_ICON'))}" aria-hidden="true"></i> ${wholeMoney(amount)}`
    : (amount ?? '')
