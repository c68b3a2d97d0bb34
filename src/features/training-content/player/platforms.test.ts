/*
 * Checks which video addresses lead to a frame address, and what is read from the messages of
 * YouTube's frame. The expected hosts are written out, so the tests depend on the player settings
 * of the environment naming the same ones.
 */
import { expect, test } from 'vitest'
import { readYouTubeMessage, vimeoFrame, youTubeFrame } from './platforms'

test.each([
  ['https://www.youtube.com/watch?v=aB-1_x&t=3', 'aB-1_x'],
  ['https://m.youtube.com/watch?list=PL1&v=aB1', 'aB1'],
  ['HTTPS://YOUTU.BE/aB1?si=x', 'aB1'],
  ['https://www.youtube-nocookie.com/embed/aB1/', 'aB1'],
  ['https://www.youtube.com/@somebody', undefined],
  [undefined, undefined],
])('%s names the video %s', (url, id) => {
  const address = youTubeFrame(url, { end: 5, start: undefined })
  // The undefined start is left out, and end follows the shared parameters.
  const parameters = 'rel=0&modestbranding=1&playsinline=1&end=5'
  expect(address).toBe(id && `https://www.youtube-nocookie.com/embed/${id}?${parameters}`)
})

test.each([
  ['https://vimeo.com/76979871', '76979871?title'],
  ['https://vimeo.com/channels/staff/76979871', '76979871?title'],
  ['https://vimeo.com/76979871/0ab12f', '76979871?h=0ab12f&title'],
  ['https://player.vimeo.com/video/76979871?badge=0&h=0ab12f', '76979871?h=0ab12f&title'],
  ['https://vimeo.com/somebody', undefined],
])('%s is shown by its number and key', (url, start) => {
  const shown = vimeoFrame(url, {})?.replace('https://player.vimeo.com/video/', '')
  // Compares only the beginning, where the key precedes the title. Without an expected start
  // nothing is cut off, so any address would fail the case.
  expect(shown?.slice(0, start?.length)).toBe(start)
})

test.each([
  ['{"event":"onStateChange","info":0}', { playerState: 0 }],
  [
    '{"event":"infoDelivery","info":{"playerState":1,"currentTime":2.5}}',
    { playerState: 1, currentTime: 2.5 },
  ],
  [{ event: 'infoDelivery', info: { currentTime: '2' } }, {}],
  ['{"event":"onReady","info":null}', {}],
  ['no JSON', undefined],
  ['null', undefined],
])('the message %s', (data, info) => {
  // toEqual passes over undefined properties, so the text '2', dropped as no number, matches an
  // empty object.
  expect(readYouTubeMessage(data)?.info).toEqual(info)
})
