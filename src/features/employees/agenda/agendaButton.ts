/** Stands above every page: named in `module.ts`, it would load the whole area's table of pages there. */
export const agendaButton = () => import('./AgendaWithFloatingButton.vue')
