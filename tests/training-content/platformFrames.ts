/*
 * Answers requests to the two player hosts with generated HTML, so the page under test embeds a
 * scripted frame. Both scripts start from the same clock, which adds 0.1 s per 100 ms tick and
 * calls the onTime or onEnd that the platform's own part defines. Commands arrive as window
 * messages, and replies go back to the parent window. answerPlatforms has to run before the frame
 * is requested.
 */
import type { Page } from '@playwright/test'

/**
 * Stand in for the frames of the two video platforms, which can't be reached from here: a page of ten seconds
 * that speaks the platform's messages and keeps what it was told in `window.heard`.
 */

const player = `
  const length = 10, heard = (window.heard = [])
  let time = 0, isPlaying = false
  function tick() {
    if (!isPlaying) return
    time = Math.min(length, time + 0.1)
    if (time === length) { isPlaying = false; onEnd() } else onTime()
  }
  setInterval(tick, 100)`

/**
 * The shared clock names onTime and onEnd before these constants exist, which works because its
 * first tick comes after the whole script has run. Messages are JSON strings both ways. With
 * `autoplay` in the address, `start` counts only while time is still 0.
 */
const youTube = `${player}
  const tell = (event, info) => parent.postMessage(JSON.stringify({ event, info, id: 1, channel: 'widget' }), '*')
  const state = (playerState) => tell('infoDelivery', { playerState, currentTime: time })
  const onTime = () => tell('infoDelivery', { currentTime: time })
  const onEnd = () => { state(0); tell('onStateChange', 0) }
  const commands = {
    playVideo() { isPlaying = true; state(1); tell('onStateChange', 1) },
    pauseVideo() { isPlaying = false; state(2); tell('onStateChange', 2) },
    seekTo(to) { time = to; onTime() },
    setPlaybackRate(playbackRate) { tell('infoDelivery', { playbackRate }) },
  }
  addEventListener('message', ({ data }) => {
    const { event, func, args } = JSON.parse(data)
    if (event === 'listening') {
      tell('initialDelivery', { duration: length, currentTime: time, playerState: 5, volume: 100, muted: false })
      tell('onReady', null)
      if (new URLSearchParams(location.search).get('autoplay')) {
        time ||= Number(new URLSearchParams(location.search).get('start'))
        if (!isPlaying) commands.playVideo()
      }
    } else {
      heard.push([func, ...args])
      commands[func]?.(...args)
    }
  })`

/**
 * Messages here are plain objects. An event is posted only once the parent has subscribed to its
 * name, so a play before that stays silent; `ready` and the getDuration reply need no
 * subscription. At 2.5 s, percent is 0.25.
 */
const vimeo = `${player}
  const listening = new Set()
  const data = () => ({ seconds: time, duration: length, percent: time / length })
  const tell = (event, what = data()) => listening.has(event) && parent.postMessage({ event, data: what }, '*')
  const onTime = () => tell('timeupdate')
  const onEnd = () => { tell('timeupdate'); tell('ended') }
  const methods = {
    addEventListener: (name) => void listening.add(name),
    getDuration: () => parent.postMessage({ method: 'getDuration', value: length }, '*'),
    play() { isPlaying = true; tell('play') },
    pause() { isPlaying = false; tell('pause') },
    setCurrentTime(to) { time = to; onTime() },
    setPlaybackRate: (playbackRate) => tell('playbackratechange', { playbackRate }),
  }
  addEventListener('message', ({ data: { method, value } }) => {
    if (method !== 'addEventListener') heard.push([method, value])
    methods[method]?.(value)
  })
  parent.postMessage({ event: 'ready' }, '*')`

const frame = (script: string) => ({
  contentType: 'text/html',
  body: `<!doctype html><title>Platform</title><body style="background:#345"><script>${script}</script>`,
})

export async function answerPlatforms(page: Page): Promise<void> {
  await page.route('https://www.youtube-nocookie.com/**', (route) => route.fulfill(frame(youTube)))
  await page.route('https://player.vimeo.com/**', (route) => route.fulfill(frame(vimeo)))
}
