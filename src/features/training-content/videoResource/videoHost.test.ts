/*
 * Checks how an id is read from a text, how the provider follows from it, and which class,
 * provider and id a record is saved with. The rows with ids in addresses hold only while the
 * player and file settings name the domains used here.
 */
import { expect, test } from 'vitest'
import type { VideoResource } from '../onlineTraining'
import {
  hostedVideoClass,
  inferVideoProviderFromUrl,
  parseBunnyVideoId,
  placeOf,
  videoClass,
} from './videoHost'

const id = '0a1b2c3d-4e5f-6789-abcd-ef0123456789'

// The id must fill a whole path segment, which the extra `0` breaks, and at the file host it must
// be the first one, which `thumbs` prevents. Upper case comes back lowered.
test.each([
  [` ${id.toUpperCase()} `, id],
  [`https://player.videohost.example/embed/4711/${id}?autoplay=true`, id],
  [`https://PLAYER.videohost.example/play/4711/${id.toUpperCase()}`, id],
  [`https://vz-7.files.videohost.example/${id}/playlist.m3u8`, id],
  [`https://vz-7.files.videohost.example/${id}?token=1`, id],
  [`https://vz-7.files.videohost.example/thumbs/${id}`, undefined],
  [`https://vz-7.files.videohost.example/${id}0`, undefined],
  // An address that only looks like the host's.
  [`https://player.videohost.example.evil.example/embed/4711/${id}`, undefined],
  [`https://other.example/?from=player.videohost.example/embed/4711/${id}`, undefined],
  ['https://www.youtube.com/watch?v=abc', undefined],
  ['', undefined],
  [undefined, undefined],
])('the id in %s', (text, expected) => expect(parseBunnyVideoId(text)).toBe(expected))

test.each([
  [id, 'BUNNY'],
  ['https://youtu.be/abc', 'YOUTUBE'],
  ['https://www.YouTube.com/watch?v=abc', 'YOUTUBE'],
  ['https://Vimeo.com/123', 'VIMEO'],
  ['https://videos.example/a.mp4', 'OTHER'],
  [null, 'OTHER'],
])('%s is at %s', (text, expected) => expect(inferVideoProviderFromUrl(text)).toBe(expected))

const hosted = { _class: hostedVideoClass, videoProvider: 'BUNNY', bunnyVideoId: id }
// The strict comparison tells a key that is `undefined` from one that is missing: the old id has
// to be overwritten explicitly, while without an address no `videoProvider` may be returned at
// all.
test.each<[string, VideoResource, object]>([
  ['an address at the host', { url: `https://player.videohost.example/play/1/${id.toUpperCase()}` }, hosted],
  ['an uploaded video', { bunnyVideoId: id, url: '' }, hosted],
  [
    'another address in place of the host',
    { _class: hostedVideoClass, bunnyVideoId: id, url: 'https://vimeo.com/1' },
    { _class: videoClass, videoProvider: 'VIMEO', bunnyVideoId: undefined },
  ],
  [
    'neither an address nor an id',
    { _class: hostedVideoClass, videoProvider: 'VIMEO' },
    { _class: videoClass, bunnyVideoId: undefined },
  ],
])('%s decides what the record is saved as', (_, video, expected) =>
  expect(placeOf(video)).toStrictEqual(expected),
)
