import { clock } from '@/ui/clock'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import './printDrawing.css'

/** Directly below the body, where the style sheet for printing leaves it alone on the sheet. */
function holder(): HTMLElement {
  const id = '_bpPrintHolder'
  return (
    document.getElementById(id) ??
    document.body.appendChild(Object.assign(document.createElement('div'), { id }))
  )
}

/** A browser may never say that it is through with printing. */
const longestPrint = 30_000
let running = new AbortController()

/** Prints a picture, given as a data URL, on one sheet without margins. */
export async function printPicture(picture: string, name: string): Promise<void> {
  const image = Object.assign(new Image(), { src: picture, alt: name })
  try {
    await image.decode()
  } catch {
    return myalert('pop-error', t('BLUEPRINT.PRINT_ALERTS.IMAGE_LOAD_ERROR'))
  }
  running.abort()
  const print = (running = new AbortController())
  const { signal } = print
  const end = () => print.abort()
  const stopWaiting = clock.after(longestPrint, end)
  window.addEventListener('afterprint', end, { signal })
  signal.addEventListener('abort', () => {
    stopWaiting()
    document.body.classList.remove('bp-printing')
    holder().replaceChildren()
  })
  holder().append(image)
  document.body.classList.add('bp-printing')
  // Some browsers print what they painted last.
  await clock.wait(100)
  window.print()
}
