export { az, de, hr, nl, ro, ru } from 'vuetify/locale'
