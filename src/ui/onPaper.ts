import { ref } from 'vue'

/** True while the page is being printed. */
export const isOnPaper = ref(false)

for (const name of ['beforeprint', 'afterprint'])
  window.addEventListener(name, () => (isOnPaper.value = name === 'beforeprint'))
