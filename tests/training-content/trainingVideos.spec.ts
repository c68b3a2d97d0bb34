/*
 * Creates a video from inside the editor of a training and follows it into two places: the new
 * video record and the training's own list of related videos. The platform's answers are set up
 * before the page is opened, since the length of the video comes from its preview and not from the
 * test.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { answerPlatforms } from './platformFrames.ts'

test('a training gets a video that is made on the spot', async ({ page, server }) => {
  await signIn(page, 'admin')
  await answerPlatforms(page)
  await page.goto('/main#/custom-training-spec/TDK')
  const videos = page.getByRole('region', { name: 'Training videos' })
  await expect(videos.getByRole('link')).toHaveCount(2)

  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await videos.getByRole('button', { name: 'New training video' }).click()
  const dialog = page.getByRole('dialog', { name: 'New training video' })
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Merdivende güvenlik')
  await dialog.getByRole('textbox', { name: 'Description' }).fill('Üç nokta kuralı.')
  await dialog.getByRole('radio', { name: 'Enter an address' }).check({ force: true })
  // The preview finds out how long it is.
  await dialog.getByRole('textbox', { name: 'Address' }).fill('https://vimeo.com/123')
  await dialog.getByRole('textbox', { name: 'Address' }).press('Tab')
  await expect(dialog.getByRole('textbox', { name: /seconds/i })).toHaveValue('10')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toBeHidden()

  // The dialog's own Save is not the end: the training has to be saved too, and that asks for a
  // Yes.
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await page.getByRole('button', { name: 'Yes', exact: true }).click()
  await expect(videos.getByRole('link', { name: 'Merdivende güvenlik' })).toBeVisible()
  // The new id is unknown to the test, so the record is looked up by name. Its 10 seconds are
  // stored as 10,000 milliseconds.
  const made = server.store.all('video-resource').find(({ name }) => name === 'Merdivende güvenlik')
  expect(made).toMatchObject({ videoProvider: 'VIMEO', durationInMilliseconds: 10_000 })
  const stored = server.store.get('custom-training-spec', 'TDK')?.relatedVideoResources
  expect(stored).toContainEqual(expect.objectContaining({ _id: made!._id, name: 'Merdivende güvenlik' }))
})
