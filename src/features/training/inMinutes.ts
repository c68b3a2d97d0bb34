import { t } from '@/ui/translate'

/** A heading with its unit: the cells are bare numbers. */
export const inMinutes = (key: string): string => `${t(key)} (${t('FORMS.MINUTE')})`
