/*
 * Checks how causes are numbered, moved and removed, on lists written as short strings. causesOf
 * parses such a string and numbers it through rebuildCauses, and numbers writes the result back as
 * "a=1 b=1.1", so one comparison covers both order and index. The functions under test change the
 * causes they are given, so each case builds its own.
 */
import { expect, test } from 'vitest'
import { type Move, moveCause, movesOf, rebuildCauses, removeCause, withoutWorkingMembers } from './causes'
import type { RootCauseLeaf } from './rootCause'

/** "a b<a" is the cause a, and b below a. */
const causesOf = (text: string): RootCauseLeaf[] =>
  rebuildCauses(
    text.split(' ').map((word) => {
      // A word without "<" leaves the parent undefined, which makes it a main cause.
      const [_id, parentLeafId] = word.split('<')
      return { _id: _id!, parentLeafId }
    }),
  )
const numbers = (items: RootCauseLeaf[]) => items.map(({ _id, index }) => `${_id}=${index}`).join(' ')
const find = (items: RootCauseLeaf[], id: string) => items.find(({ _id }) => _id === id)!

test.each([
  ['branches follow their parents', 'a b c<b d<a e<b f<e', 'a=1 d=1.1 b=2 c=2.1 e=2.2 f=2.2.1'],
  ['a child stored before its parent', 'b<a a', 'a=1 b=1.1'],
  ['a lost parent', 'a b<gone c<b', 'a=1 b=2 c=2.1'],
  ['causes that are each other’s parents', 'a<b b<a', 'a=1 b=1.1'],
])('numbering: %s', (_name, given, expected) => expect(numbers(causesOf(given))).toBe(expected))

test('the tenth cause stays behind the ninth, and depth names the way down', () => {
  // The second rebuild must keep the order of the list: sorted by their index texts, "10" would
  // come before "9".
  const items = rebuildCauses(causesOf('a b c d e f g h i j k<j l<k'))
  expect(numbers(items.slice(8))).toBe('i=9 j=10 k=10.1 l=10.1.1')
  expect(items.slice(9).map(({ depth }) => depth)).toEqual([[], ['k'], ['k', 'l']])
})

// Moving right hangs a cause below the one just before it in tree order, so d goes below c and not
// below a. Moving left puts it right behind its old parent if that is a main cause; deeper down it
// becomes the last child of its grandparent, so in the last row c follows d as 1.3.
test.each<[string, string, Move, string]>([
  ['a b<a c<a d', 'd', 'up', 'd=1 a=2 b=2.1 c=2.2'],
  ['a b<a d e<d f', 'a', 'down', 'd=1 e=1.1 a=2 b=2.1 f=3'],
  ['a b<a c<a d e<d', 'd', 'right', 'a=1 b=1.1 c=1.2 d=1.2.1 e=1.2.1.1'],
  ['a b<a c<a d<a e', 'c', 'left', 'a=1 b=1.1 d=1.2 c=2 e=3'],
  ['a b<a c<b d<a e', 'c', 'left', 'a=1 b=1.1 d=1.2 c=1.3 e=2'],
])('in %s, %s moves %s', (given, id, move, expected) => {
  const items = causesOf(given)
  // moveCause compares causes by identity, so it has to get the object out of the list and no
  // copy.
  expect(numbers(moveCause(items, find(items, id), move))).toBe(expected)
})

test('only the last of several sub-causes, and any main cause but the first, can move right', () => {
  const items = causesOf('a b<a c<a d<a e f<e g')
  // Here c cannot move right because d still follows it, and f cannot because no sibling stands
  // before it.
  const offered = (move: Move) => items.filter((cause) => movesOf(items, cause)[move]).map(({ _id }) => _id)
  expect((['up', 'down', 'left', 'right'] as const).map((move) => offered(move).join(''))).toEqual([
    'cdeg',
    'abce',
    'bcdf',
    'deg',
  ])
})

test('a cause is removed with all below it', () => {
  const items = causesOf('a b<a c<b d e<d')
  expect(numbers(removeCause(items, items[0]!))).toBe('d=1 e=1.1')
})

test('what a screen once stored with a cause is dropped, and unknown fields stay', () => {
  const stored = { _id: 'a', note: 'x', children: [{}], preventives: [], beingEdited: true, movableUp: true }
  expect(withoutWorkingMembers(stored)).toEqual({ _id: 'a', note: 'x' })
})
