/*
 * Follows a click from a rendered `VIDEO` cell through the shared click listener to
 * `playHelpVideo`, with the player replaced by a spy so that no dialog opens.
 */
import { expect, it, vi } from 'vitest'
import { listenForClicks, onCellAction } from '../renderers/cellActions'
import { lookups } from '../renderers/lookups'
import { rendererService } from '../renderers/rendererService'
import { playHelpVideo } from './playHelpVideo'
import { videoPlayerService } from './videoPlayerService'

it('plays the video of a cell', () => {
  const play = vi.spyOn(videoPlayerService, 'showYoutubeVideoInPopup').mockImplementation(vi.fn())
  onCellAction('click-video', playHelpVideo)
  listenForClicks()
  // One character more than the cell shows: the button cuts it to 30 and adds dots, while the
  // player's title keeps all 31.
  const name = 'x'.repeat(31)
  lookups.videos = { v1: { _id: 'v1', name, path: 'https://videos.example/v1' } }
  const render = rendererService.Renderer('VIDEO')
  // `v2` is rendered but has no entry in `lookups.videos`, so its click must end without a call.
  document.body.innerHTML = `${render({ _id: 'v1', name }, 'display')}${render({ _id: 'v2', name: 'Gone' }, 'display')}`
  const [known, unknown] = document.querySelectorAll('button')
  expect(known!.textContent).toBe(`${'x'.repeat(30)}...`)
  unknown!.click()
  expect(play).not.toHaveBeenCalled()
  known!.click()
  expect(play).toHaveBeenCalledWith({
    title: expect.stringContaining(name),
    path: 'https://videos.example/v1',
    showAllButton: true,
  })
})
