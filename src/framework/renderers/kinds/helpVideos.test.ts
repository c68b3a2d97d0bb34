/*
 * Renders two video cells through the renderer service and clicks both, to show that a video plays
 * only when `lookups.videos` knows its id.
 */
import { expect, it, vi } from 'vitest'
import { listenForClicks } from '../cellActions'
import { lookups } from '../lookups'
import { rendererService } from '../rendererService'
import { playHelpVideosWith } from './helpVideos'

it('plays the video of a cell', () => {
  const play = vi.fn()
  playHelpVideosWith(play)
  listenForClicks()
  // One character more than the cell shows, so the text is cut to 30 while the title keeps the
  // full name.
  const name = 'x'.repeat(31)
  lookups.videos = { v1: { _id: 'v1', name, path: 'https://videos.example/v1' } }
  const render = rendererService.Renderer('VIDEO')
  document.body.innerHTML = `${render({ _id: 'v1', name }, 'display')}${render({ _id: 'v2', name: 'Gone' }, 'display')}`
  const [known, unknown] = document.querySelectorAll('button')
  expect(known!.textContent).toBe(`${'x'.repeat(30)}...`)
  unknown!.click()
  expect(play).not.toHaveBeenCalled()
  known!.click()
  expect(play).toHaveBeenCalledWith({
    title: expect.stringContaining(name),
    path: 'https://videos.example/v1',
  })
})
