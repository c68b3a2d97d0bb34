/*
 * Plays what a user does on one phone and tells the witness the same, so that it can compare the
 * server's records with it later. play sets the scene's id, holds photos back and runs one scene,
 * which acts through the forms and may steer the line through phone.speed and phone.meet. The open
 * page and the id are shared by all helpers, so one set of scenes can play only one at a time.
 */
import type { Page } from '@playwright/test'
import type { Passing } from '../../demo-server/testing/line.ts'
import { forms, inspectionForm, nearMissForm } from './forms.ts'
import type { LonelyPhone } from './lonelyPhone.ts'
import { until } from './phone.ts'
import type { RecordWitness } from './recordWitness.ts'

/** A server that is too busy to answer looks like a dead line: the phone keeps the entry, and all has to arrive still. */
const cutShort = new Error('The phone took the line for dead')

/** What a user of one phone does while photos are on their way. Each scene leaves a page open, in the midst of a save. */
export function scenesOn(
  phone: LonelyPhone,
  witness: RecordWitness,
  random: () => number,
  count: (event: string) => void,
) {
  let page: Page
  let scene = ''
  // In scene '7-3' this makes 'Photo 1 7-3'. The witness knows entries by name alone, so the id
  // keeps scenes from mixing.
  const named = (what: string) => `${what} ${scene}`
  // Asks the server's store, not the page, which may learn of it later.
  const isStored = (name: string) => until(`${name} is stored`, async () => witness.isStored(name), 90)

  function expectPhotos(photos: string[], owner: string): void {
    for (const photo of photos) witness.expectPhoto(photo, owner)
  }

  async function enterNearMiss(...photos: string[]): Promise<string> {
    const name = named('Near miss')
    page = await phone.open(nearMissForm)
    await forms.enterNearMiss(page, name, 'First text', photos)
    // Has to come before isStored: as soon as the record has an id, the witness looks up its path
    // in this entry.
    witness.expect('near-miss', name, { description: 'First text' })
    expectPhotos(photos, name)
    await isStored(name)
    return name
  }

  async function openNewNearMiss(...photos: string[]): Promise<string> {
    const name = await enterNearMiss(...photos)
    // An emptied form means that the phone has kept the entry to send it later. The record's page
    // does not follow then, and scenes that go on there have to stop.
    const hasLeft = async () => forms.isNearMissShown(page) || forms.isFormEmptied(page)
    await until('its form is left', hasLeft, 180)
    if (!forms.isNearMissShown(page)) throw cutShort
    return name
  }

  async function correct(name: string, description: string, ...photos: string[]): Promise<void> {
    await forms.changeNearMiss(page, description, photos)
    witness.change(name, { description })
    expectPhotos(photos, name)
  }

  async function isChanged(name: string): Promise<void> {
    await until('the change is stored', async () => witness.hasLastWord(name), 90)
    // The store has the change before the page has read the answer.
    await phone.answersAreRead()
  }

  async function letColleagueChange(name: string, description: string): Promise<void> {
    // The user's change has to be stored first; otherwise it could land on top of the colleague's,
    // which the witness takes as the last word.
    await isChanged(name)
    witness.changeAsColleague(name, { description })
  }

  async function beginInspection(): Promise<void> {
    const name = named('Inspection')
    page = await phone.open(inspectionForm)
    await forms.beginInspection(page, name)
    witness.expect('non-conformity-set', name)
    await isStored(name)
  }

  async function enterFinding(name: string, ...photos: string[]): Promise<void> {
    await forms.enterFinding(page, name, photos)
    witness.expect('non-conformity', name)
    expectPhotos(photos, name)
  }

  // Played in this order, by number modulo their count: with 11 scenes, number 11 is the first one
  // again.
  const scenes = {
    'photos on their way': () => enterNearMiss(named('Photo 1'), named('Photo 2')),

    async 'photos stopped'() {
      await openNewNearMiss(named('Photo 1'), named('Photo 2'))
      await forms.stopPhoto(page, named('Photo 1'))
      // Only this photo is given up. 'Photo 2' still has to arrive.
      witness.giveUp(named('Photo 1'))
    },

    async 'near misses deleted'() {
      const name = await openNewNearMiss(named('Photo'))
      await forms.deleteNearMiss(page)
      // Covers the photo too, since the witness gives up whatever has this record as its owner.
      witness.giveUp(name)
    },

    async 'stored photos deleted'() {
      // The first photo has to be on the server before it can be deleted there. At Infinity its
      // travel ends after one step of 50 ms; at 0 the second one then stays on its way.
      phone.speed = Infinity
      const name = await openNewNearMiss(named('Photo 1'))
      await isStored(named('Photo 1'))
      phone.speed = 0
      await correct(name, 'Second text', named('Photo 2'))
      await forms.isViewed(page)
      await forms.deletePhoto(page, named('Photo 1'))
      witness.giveUp(named('Photo 1'))
    },

    async 'findings taken out of their inspection'() {
      await beginInspection()
      await enterFinding(named('Finding'), named('Photo'))
      await forms.findingIsSaved(page, named('Finding'))
      // Not given up: the finding and its photo still have to arrive. Only the inspection must not
      // name it again.
      await forms.takeOutFinding(page, named('Finding'))
    },

    async 'texts that a colleague sets back'() {
      const name = await openNewNearMiss()
      await correct(name, 'Second text', named('Photo'))
      // In half of the plays the record gets back the very text it had before the user's
      // correction.
      await letColleagueChange(name, random() < 0.5 ? 'First text' : "A colleague's text")
    },

    /** The user may have gone on with the completed record meanwhile. */
    async 'states that a colleague sets back'() {
      const name = await openNewNearMiss(named('Photo'))
      await forms.completeNearMiss(page)
      witness.change(name, { state: 'Completed' })
      await isChanged(name)
      if (random() < 0.5) {
        // Set up before the correction, or its request could pass. The store then still has 'First
        // text' when the colleague reopens the record, and in the end it must have 'Second text'
        // with the state 'Open'.
        const isOnItsWay = phone.stallChange()
        await correct(name, 'Second text')
        await isOnItsWay
      }
      witness.changeAsColleague(name, { state: 'Open' })
    },

    async 'corrections in a row'() {
      const name = await openNewNearMiss(named('Photo 1'))
      await correct(name, 'Second text', named('Photo 2'))
      // The next correction needs the edit button, which is back once this save has ended. The
      // last one is not waited for, so the page is left in the midst of it.
      await forms.isViewed(page)
      await correct(name, 'Third text')
      await forms.isViewed(page)
      await correct(name, 'Last text')
    },

    async 'findings that are refused later'() {
      await beginInspection()
      await enterFinding(named('Finding'), named('Photo'))
      await forms.findingIsSaved(page, named('Finding'))
      // With all requests lost, the second finding stays on the phone, though the page calls it
      // saved.
      phone.meet = ({ path }) => (path.startsWith('/rest/') ? 'lost' : undefined)
      const name = named('Refused finding')
      await enterFinding(name)
      await forms.findingIsSaved(page, name)
      const isCreation = ({ method, path, body }: Passing) =>
        method === 'POST' && path.endsWith('/non-conformity') && body.includes(name)
      // The line works again except for the creation of this one finding. This holds until the
      // phone has nothing left to send.
      phone.meet = (request) => (isCreation(request) ? 'refused' : undefined)
      witness.giveUp(name)
    },

    async 'connections that break late'() {
      const name = await openNewNearMiss()
      const breakOff = phone.hang()
      await correct(name, 'Second text')
      await forms.isOffline(page)
      // New requests pass again, while those that hang already go on hanging. So the change can be
      // stored by another request and then be replaced by the colleague's.
      phone.meet = () => undefined
      await letColleagueChange(name, "A colleague's text")
      await until('the page shows it', () => forms.showsAgain(page, "A colleague's text"), 180)
      // Only now does the page learn that its old request failed. Sending 'Second text' once more
      // would undo the colleague's text.
      breakOff()
    },

    async 'sessions that end before the photo'() {
      const name = await enterNearMiss(named('Photo'))
      // The page should know that the record is stored before the session ends, as only the photo
      // is still open.
      await phone.answersAreRead()
      await phone.endSession()
      phone.speed = Infinity
      // The record is in the store by now, so such a message counts as a fault.
      if (await forms.hearNothingSaved(page)) witness.hearNothingSaved(name)
      await phone.signIn()
      // Signing in leads to a new page.
      await page.close()
      page = await phone.open()
    },
  }

  return {
    names: Object.keys(scenes) as (keyof typeof scenes)[],
    /** Answers with the page that is left open. */
    async play(name: keyof typeof scenes, id: string): Promise<Page> {
      scene = id
      phone.speed = 0
      await scenes[name]().catch((failure: unknown) => {
        // A scene that was cut short still counts: what the witness expects by then is checked
        // like the rest.
        if (failure !== cutShort) throw failure
        count('scenes cut short by a line that seemed dead')
      })
      return page
    },
  }
}
