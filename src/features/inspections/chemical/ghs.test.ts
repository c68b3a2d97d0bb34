/*
 * Checks how readDetails finds a classification and turns its code ids into titled precautions,
 * with both reference lists replaced by fixed ones.
 */
import { expect, test, vi } from 'vitest'
import { referenceService } from '@/core/records/referenceService'
import { readDetails } from './ghs'

test('a reference is completed from the shared list, which stays as it was', async () => {
  // Frozen, so an attempt to write into the shared entry would throw.
  const listed = Object.freeze({
    _id: 'H225',
    hazardType: 'PHYSICAL',
    preventionPCodeIds: ['P233', 'P210', 'P999'],
    responsePCodeIds: [],
  })
  vi.spyOn(referenceService, 'getGhsClassifications').mockResolvedValue([listed])
  vi.spyOn(referenceService, 'getPCodes').mockResolvedValue([
    { _id: 'P210', name: 'No flames' },
    { _id: 'P233', name: 'Keep closed' },
  ])

  // Codes keep the order of the classification; P999 has no text and stays, and the empty response
  // list gives no section.
  expect((await readDetails({ _id: 'H225' }))?.precautions).toEqual([
    {
      title: 'CHEMICAL.GHS.PCODES.PREVENTION',
      codes: [{ _id: 'P233', name: 'Keep closed' }, { _id: 'P210', name: 'No flames' }, { _id: 'P999' }],
    },
  ])
  expect(await readDetails({ _id: 'H000' })).toBeNull()
  expect(await readDetails({ _id: 'H000', hazardType: 'HEALTH' })).toMatchObject({ hazardType: 'HEALTH' })
})
