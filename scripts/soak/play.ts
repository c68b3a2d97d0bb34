import { setTimeout as pause } from 'node:timers/promises'
import type { Browser } from '@playwright/test'
import { randomNumbers } from '../../demo-server/seed/random.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { openLonelyPhone } from './lonelyPhone.ts'
import { inTab, letKeep, until } from './phone.ts'
import { createRecordWitness, recordFaults } from './recordWitness.ts'
import { scenesOn } from './scenes.ts'

const minute = 60_000

export interface PlayOptions {
  server: RunningServer
  browser: Browser
  seed: number
  /** How many play at the same time. */
  phones: number
  /** In milliseconds; what the user does meanwhile comes on top. */
  longestPhoto: number
  /** Asked before each scene. */
  isOver(): boolean
  count(event: string): void
}

/** Plays the scenes on several phones. What a closed page has left has to arrive by itself, and nothing else. */
export function playScenes({ server, browser, seed, phones, longestPhoto, isOver, count }: PlayOptions) {
  const faults = recordFaults()
  let played = 0

  async function playOn(number: number): Promise<void> {
    const random = randomNumbers(seed * 100 + number)
    const phone = await openLonelyPhone(browser, server, () => random() * longestPhoto)
    const witness = createRecordWitness(server.store, faults)
    phone.onAnswer = witness.see
    const scenes = scenesOn(phone, witness, random, count)

    /** One that is left alone, or the next one that the user opens. */
    async function checkWhatIsLeft(tab: Awaited<ReturnType<typeof phone.open>>): Promise<void> {
      const isSent = async () => {
        // The session has ended there too, and the user has signed in again.
        if (tab.url().includes('/login')) await tab.goto('/main#/help')
        const setAside = await inTab(tab, 'discardSetAside').catch(() => undefined)
        witness.seeSetAside(setAside ?? [])
        return setAside?.length === 0
      }
      await until('nothing is left to send', isSent, 180)
      witness.close()
      await tab.close()
    }

    async function play(name: (typeof scenes.names)[number], id: string): Promise<void> {
      const otherTab = random() < 0.5 ? await phone.open() : undefined
      const page = await scenes.play(name, id)
      phone.speed = 1
      await letKeep(page)
      // At any moment until the last photo is stored.
      const closing = Date.now() + random() ** 2 * longestPhoto
      while (Date.now() < closing && !witness.hasAll()) await pause(100)
      await phone.answersAreRead()
      await page.close()

      phone.speed = Infinity
      const isThere = async () => witness.hasAll()
      await until('', isThere, minute / 1000).catch(witness.seeLate)
      await checkWhatIsLeft(otherTab ?? (await phone.open()))
      phone.meet = () => undefined
    }

    try {
      await phone.signIn()
      await phone.installWorker()
      while (!isOver()) {
        const number = played++
        const name = scenes.names[number % scenes.names.length]!
        count(name)
        await play(name, `${seed}-${number}`).catch((failure: unknown) => {
          throw new Error(`Stopped at "${name}"`, { cause: failure })
        })
      }
    } finally {
      await phone.close()
    }
  }

  const run = Promise.all(Array.from({ length: phones }, (_, number) => playOn(number)))
  return { faults, run }
}
