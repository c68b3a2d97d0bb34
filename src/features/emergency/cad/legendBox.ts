/*
 * Draws a legend as one Fabric group: a frame, an optional title and a row of icon and text for
 * each item. `drawLegend` walks down the box with `place`, collects the parts and measures the
 * widest one, while `iconOf` chooses a line, a picture or a sign. Pictures load side by side, and
 * the group is made when the last has settled.
 */
import { FabricText, type FabricObject, Group, Line, Rect } from 'fabric'
import { t } from '@/ui/translate'
import type { Place } from '../drawing/connections'
import { loadPicture } from '../drawing/placedObjects'
import type { LegendData, LegendItem } from './legend'

const untouchable = { selectable: false, evented: false } as const
const corner = { originX: 'left', originY: 'top' } as const
const centre = { originX: 'center', originY: 'center' } as const
const lettering = { fontFamily: 'Arial, sans-serif', fill: '#333333', ...corner, ...untouchable }

const glyph = (sign: string, { x, y }: Place) =>
  new FabricText(sign, { ...lettering, left: x + 2, top: y - 2, fontSize: 14, textAlign: 'center' })

const iconSide = 16

async function pictureAt(src: string, place: Place): Promise<FabricObject> {
  try {
    const picture = await loadPicture(src)
    // The longer side is fitted to 16: a picture of 48 by 24 is scaled by 1/3 to 16 by 8. A size
    // of 0 counts as 24.
    const { width, height } = picture
    // Some vector pictures don't say how big they are.
    const scale = iconSide / Math.max(width || 24, height || 24)
    // Placed by its centre, so that a narrow or flat picture sits in the middle of its square.
    picture.set({ ...centre, ...untouchable, left: place.x + iconSide / 2, top: place.y + iconSide / 2 })
    picture.scale(scale)
    return picture
  } catch (failure) {
    // A sign takes the picture's place, as one rejection would make `Promise.all` give up the
    // whole legend.
    console.warn(failure)
    return glyph('🖼', place)
  }
}

function iconOf(item: LegendItem, place: Place): FabricObject | Promise<FabricObject> {
  const { x, y } = place
  // The sample is 14 long, and its width is held between 1 and 2: a wall of 6 is drawn with 2.
  if (item.isLineStyle)
    return new Line([x + 1, y + 8, x + 15, y + 8], {
      stroke: item.strokeColor || '#000000',
      strokeWidth: Math.min(Math.max(item.strokeWidth || 2, 1), 2),
      strokeDashArray: item.strokeDashArray,
      strokeLineCap: 'round',
      ...untouchable,
    })
  return item.src ? pictureAt(item.src, place) : glyph('•', place)
}

/** The framed box that a legend is on the drawing, once all of its icons have arrived. */
export async function drawLegend({ title, items }: LegendData): Promise<Group> {
  const margin = 10
  const place = { x: margin, y: margin }
  const parts: (FabricObject | Promise<FabricObject>)[] = []
  let width = 0

  if (title) {
    const heading = new FabricText(title, {
      ...lettering,
      ...{ left: place.x, top: place.y, fontSize: 16, fontWeight: 'bold' },
    })
    parts.push(heading)
    width = heading.width + 20
    place.y += 25
    place.x += 10
  }
  for (const item of items) {
    const { x, y } = place
    const name = item.name || t('BLUEPRINT.LEGEND_EDITOR.NO_NAME')
    const text = new FabricText(name, { ...lettering, left: x + 20, top: y + 1, fontSize: 11 })
    // The icon gets a place of its own because `pictureAt` reads it after loading. Given the
    // shared `place`, the pictures would all land below the last row.
    parts.push(iconOf(item, { x, y }), text)
    width = Math.max(width, text.width + x + 20)
    place.y += 22
  }

  // With a title and two rows, `place.y` goes from 10 to 35, 57 and 79, which is the height.
  const frame = new Rect({
    ...{ left: 0, top: 0, width: width + margin, height: place.y, rx: 4, ry: 4 },
    ...{ fill: '#fefefe', stroke: '#bababa', strokeWidth: 1, ...corner, ...untouchable },
  })
  // The frame comes first to lie behind the rest; `Promise.all` keeps the order of the parts,
  // whichever picture arrives first.
  return new Group([frame, ...(await Promise.all(parts))])
}
