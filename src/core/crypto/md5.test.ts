/*
 * Compares `md5` with fixed digests and with the results of Node's own implementation.
 */
import { createHash } from 'node:crypto'
import { expect, it } from 'vitest'
import { md5 } from './md5'

it.each([
  ['', 'd41d8cd98f00b204e9800998ecf8427e'],
  ['a', '0cc175b9c0f1b6a831c399e269772661'],
  ['abc', '900150983cd24fb0d6963f7d28e17f72'],
  ['message digest', 'f96b697d7cb7938d525a2f31aaf161d0'],
  ['abcdefghijklmnopqrstuvwxyz', 'c3fcd3d76192e4007dfb496cca67e13b'],
  ['ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789', 'd174ab98d277d9f5a5611c2c9f419d9f'],
  ['1234567890'.repeat(8), '57edf4a22be3c955ac49da2e2107b67a'],
])('digests "%s"', (text, digest) => {
  expect(md5(text)).toBe(digest)
})

it('digests UTF-8 of every length around the block borders', () => {
  for (let length = 0; length < 140; length++) {
    // `ş` takes two bytes, so the texts have 2 to 141 bytes. That crosses the borders where the
    // padding needs another block: 55 bytes and the 9 added ones fill 64, while 56 take two
    // blocks.
    const text = 'ş' + 'x'.repeat(length)
    expect(md5(text)).toBe(createHash('md5').update(text, 'utf8').digest('hex'))
  }
})
