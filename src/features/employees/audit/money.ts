import { page } from '@/core/page'
import type { Cell, RenderType } from '@/framework/renderers/rendererService'
import { html } from '@/ui/html'
import { iconClass } from '@/ui/theme/icons'
import { t } from '@/ui/translate'

/** Without decimals. */
export const wholeMoney = (amount: number): string =>
  amount.toLocaleString(page.currentLocale, { maximumFractionDigits: 0 })

export const moneyCell = (amount: number | undefined, type: RenderType): Cell =>
  type === 'display'
    ? html`<i class="${iconClass(t('CURRENCY_ICON'))}" aria-hidden="true"></i> ${wholeMoney(amount ?? 0)}`
    : (amount ?? 0)
