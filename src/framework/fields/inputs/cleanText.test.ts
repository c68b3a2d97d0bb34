/*
 * Pins down both sides of `cleanText`: text that merely resembles markup comes back unchanged, and
 * harmful markup loses its effect.
 */
import { expect, test } from 'vitest'
import { cleanText } from './cleanText'

test.each([
  ['3 < 5 & R&D'],
  ['when p<a the valve opens'],
  ['Ali <ali@karacinar.example>'],
  ['<b>Important</b>'],
  ['SpO2 <normal, BP=120/80, pulse=88. Sent home with advice.'],
  ['Pressure <limit, onset=10:30, then >5 bar'],
])('leaves %s as it was typed', (text) => expect(cleanText(text)).toBe(text))

// Removing one tag can join up another: without `<b onclick="x">` the fourth text holds a complete
// `<img>`, which takes a second pass.
test.each([
  ['R&D <script>alert(1)</script>, 3 < 5', 'R&D alert(1), 3 < 5'],
  ['Guard <img src=x onerror=alert(1)>off', 'Guard off'],
  ['<a href="javascript:alert(1)">Manual</a>', 'Manual'],
  ['a <<b onclick="x">img src=x onerror=alert(1)>b', 'a b'],
  ['p <limit> 5 <any onclick=alert(1)>bar', 'p <limit> 5 bar'],
  ['open <img src=x onerror=alert(1) and more', 'open < img src=x onerror=alert(1) and more'],
  ['<b title=">" onclick=alert(1)>x', '" onclick=alert(1)>x'],
])('makes %s harmless', (text, clean) => expect(cleanText(text)).toBe(clean))
