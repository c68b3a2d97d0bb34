import { expect, test } from 'vitest'
import { cleanText } from './cleanText'

test.each([
  ['3 < 5 & R&D'],
  ['when p<a the valve opens'],
  ['Ali <ali@karacinar.example>'],
  ['<b>Important</b>'],
])('leaves %s as it was typed', (text) => expect(cleanText(text)).toBe(text))

test.each([
  ['R&D <script>alert(1)</script>, 3 < 5', 'R&D alert(1), 3 < 5'],
  ['Guard <img src=x onerror=alert(1)>off', 'Guard off'],
  ['<a href="javascript:alert(1)">Manual</a>', 'Manual'],
  ['a <<b id="x">img src=x onerror=alert(1)>b', 'a b'],
  ['open <img src=x onerror=alert(1) ', 'open '],
])('takes the markup out of %s', (text, clean) => expect(cleanText(text)).toBe(clean))
