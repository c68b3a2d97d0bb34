/*
 * Builds a table from the given texts, adds it to the end of the body and opens the browser's
 * print dialog; the element goes again after printing.
 */
import { html } from '@/ui/html'
import type { TableContent } from './content'
import './print.css'

/** Prints all rows in place of the page. */
export function printContent({ title, headings, rows }: TableContent): void {
  const paper = document.createElement('div')
  paper.className = 'table-on-paper'
  paper.innerHTML = String(html`
    <h1>${title}</h1>
    <table>
      <thead>
        <tr>
          ${headings.map((text) => html`<th>${text}</th>`)}
        </tr>
      </thead>
      <tbody>
        ${rows.map(
          (cells) =>
            html`<tr>
              ${cells.map((text) => html`<td>${text}</td>`)}
            </tr>`,
        )}
      </tbody>
    </table>
  `)
  document.body.append(paper)
  // Must be registered before print(), which can block until the dialog closes, or the event could
  // be missed.
  window.addEventListener('afterprint', () => paper.remove(), { once: true })
  window.print()
}
