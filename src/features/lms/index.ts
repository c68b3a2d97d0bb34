import { lazy } from '@/core/lazy'

/** Shows a PDF above the page, with its own page controls: `showPdf({ source, title })`. */
export const showPdf = lazy(() => import('./pdf/showPdf'), 'showPdf')
