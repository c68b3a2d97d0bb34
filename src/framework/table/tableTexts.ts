import { watch } from 'vue'
import { i18nService } from '@/core/i18n/i18nService'
import { loadTableTexts } from '@/core/i18n/translations'
import { addTexts, currentLanguage, findText } from '@/ui/translate'

const fallback = 'en'

/** Read with the first table, while its rows are still on their way. */
async function loadTexts(language: string): Promise<void> {
  addTexts(language, await i18nService.dataTableLanguage())
  if (!findText('TABLE.SEARCH')) addTexts(fallback, await loadTableTexts(fallback))
}

watch(currentLanguage, loadTexts, { immediate: true })
