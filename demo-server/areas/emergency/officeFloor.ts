/*
 * Draws a sample evacuation plan of an office floor and returns it as the text of a blueprint.
 * Walls come first, broken where doors and windows go; then the symbols that fill those gaps, the
 * names of the rooms, the escape route with its safety signs, and last the legend and the photo
 * beside the floor. Walls and symbols take their positions from the same lists, so moving a door
 * there moves both its gap and its drawing.
 */
import { DrawnPlan } from './drawnPlan.ts'

const outside = { stroke: '#000000', strokeWidth: 10 }
const inside = { stroke: '#000000', strokeWidth: 5 }
const escape = { stroke: '#237f52', strokeWidth: 8, strokeDashArray: [30, 15] }

/**
 * The outer walls in pixels of a sheet of about 3508 by 2480. The title goes above them, and the
 * strip to their right holds the legend, the note and the photo.
 */
const [left, right, top, bottom] = [180, 2620, 420, 2240]
/** The corridor between the rooms above and below it. */
const [upper, lower] = [1190, 1450]
/**
 * Sizes of the drawn symbols; the gaps in the walls are cut somewhat narrower, so that a symbol
 * covers the ends of its wall.
 */
const doorSize = 190
const windowSize = 260

/**
 * Signs that appear both on the floor and in the legend are defined once, so the two cannot differ
 * in picture or name.
 */
const extinguisher = { file: 'fire/ISO_7010_F001', name: 'Yangın söndürücü' }
const hose = { file: 'fire/ISO_7010_F002', name: 'Yangın hortumu makarası' }
const callPoint = { file: 'fire/ISO_7010_F005', name: 'Yangın ihbar butonu' }
const exitLeft = { file: 'emergency/ISO_7010_E001', name: 'Acil çıkış (sol)' }
const exitRight = { file: 'emergency/ISO_7010_E002', name: 'Acil çıkış (sağ)' }
const firstAid = { file: 'emergency/ISO_7010_E003', name: 'İlk yardım' }
const assembly = { file: 'emergency/ISO_7010_E007', name: 'Acil durum toplanma yeri' }
const defibrillator = { file: 'emergency/ISO_7010_E010', name: 'Otomatik harici defibrilatör (OED)' }
const electricity = { file: 'warning/ISO_7010_W012', name: 'Elektrik tehlikesi' }
const noLift = { file: 'prohibition/ISO_7010_P027', name: 'Bu asansörle insan taşınmaz' }
const here = { file: 'architectural/Location_pin_icon', name: 'Buradasınız' }

/** Where a straight wall goes on between its openings. */
function pieces(from: number, to: number, openings: number[], width: number): [number, number][] {
  // Each opening adds its two edges, and every second stretch between the places is wall. From 0
  // to 100 with openings at 30 and 70, each 20 wide, the places are 0, 20, 40, 60, 80, 100 and the
  // walls 0-20, 40-60 and 80-100. Openings must be in ascending order and must not overlap, or the
  // pairs no longer match.
  const ends = openings.flatMap((middle) => [middle - width / 2, middle + width / 2])
  const places = [from, ...ends, to]
  return places.flatMap((place, index) => (index % 2 ? [] : [[place, places[index + 1]!]]))
}

/** An evacuation plan of an office floor; `picture` is the address of one that the company uploaded. */
export function officeFloor(company: string, picture: string): string {
  const plan = new DrawnPlan()
  // The floor of the corridor is added first, so that it precedes in the list all that is drawn on
  // it.
  plan.rectangle([left, upper], right - left, lower - upper, '#e8f4ec')

  const doorsAbove = [640, 1130, 1790, 2370]
  const doorsBelow = [560, 1210, 1560, 1830]
  const windowsAbove = [400, 800, 1270, 1660, 2000, 2420]
  const windowsBelow = [440, 840, 1240]
  // Draws one horizontal wall over the full width of the floor, at the height `y`, as separate
  // lines between its openings.
  const across = (style: typeof inside, y: number, openings: number[], width: number) => {
    for (const [from, to] of pieces(left, right, openings, width)) plan.line(style, [from, y], [to, y])
  }
  // The gap is 260 * 0.96 = 249.6 wide, so a window reaches about 5 over the wall on either side.
  across(outside, top, windowsAbove, windowSize * 0.96)
  across(outside, bottom, windowsBelow, windowSize * 0.96)
  across(inside, upper, doorsAbove, doorSize * 0.8)
  // The opening at 2290 is not in `doorsBelow`, so it has to be named again where the door symbols
  // are drawn. The escape route passes through it.
  across(inside, lower, [...doorsBelow, 2290], doorSize * 0.8)
  // The doors into the open at the left end of the corridor.
  plan
    .line(outside, [left, top], [left, upper], [left, upper + 40])
    .line(outside, [left, lower - 40], [left, bottom])
  // The stops at `upper` and `lower` put points where the corridor walls end, and equal
  // coordinates join the walls there.
  plan.line(outside, [right, top], [right, upper], [right, lower], [right, bottom])
  for (const x of [980, 1480, 2140]) plan.line(inside, [x, top], [x, upper])
  for (const x of [1380, 1700, 1970]) plan.line(inside, [x, lower], [x, bottom])

  const drawn = (file: string, name: string) => ({ file: `architectural/${file}`, name })
  for (const x of windowsAbove) plan.symbol({ ...drawn('window', 'Pencere'), at: [x, top], size: windowSize })
  for (const x of windowsBelow)
    plan.symbol({ ...drawn('window', 'Pencere'), at: [x, bottom], size: windowSize })
  // Moves a door's middle 190 * 0.42 = 79.8 away from the wall and into the room. Below the
  // corridor the offset is added instead, and the symbol is turned by 180 degrees.
  const sill = doorSize * 0.42
  for (const x of doorsAbove) plan.symbol({ ...drawn('door', 'Kapı'), at: [x, upper - sill], size: doorSize })
  for (const x of [...doorsBelow, 2290])
    plan.symbol({ ...drawn('door', 'Kapı'), at: [x, lower + sill], size: doorSize, angle: 180 })
  // Fills the gap in the left wall: it runs from 1190 + 40 = 1230 to 1450 - 40 = 1410, which is
  // 180 wide with its middle at 1320.
  plan.symbol({ ...drawn('door-double', 'Çift kanatlı kapı'), at: [left + 74, 1320], size: 180, angle: 90 })
  plan.symbol({ ...drawn('stairs', 'Çift kollu merdiven'), at: [2390, 2010], size: 400 })
  plan.symbol({ ...drawn('elevator', 'Asansör'), at: [2085, 2110], size: 200 })

  const rooms: [string, number, number][] = [
    ['Muhasebe', 580, 800],
    ['İnsan\nkaynakları', 1230, 800],
    ['Toplantı odası', 1810, 800],
    ['Müdür', 2380, 800],
    ['Açık ofis', 780, 1860],
    ['Mutfak', 1540, 1860],
    ['WC', 1835, 1860],
  ]
  for (const [name, x, y] of rooms) plan.text(name, [x, y], 48)
  // Centred over the floor, as 1400 is halfway between 180 and 2620.
  plan.text(`${company}\nİdari bina 1. kat tahliye planı`, [1400, 210], 76, { fontWeight: 'bold' })

  // Starts below the corridor, goes up through the opening at 2290 to the corridor's middle line
  // at 1320 and follows that to the doors on the left.
  plan.line(escape, [2290, 1640], [2290, 1320], [1400, 1320], [330, 1320])
  // Signs at 1250 hang 60 below the upper corridor wall and those at 1390 stand 60 above the lower
  // one, which keeps them off the escape route between.
  plan.symbol({ ...exitLeft, at: [420, 1250] }).symbol({ ...exitRight, at: [2130, 1250] })
  plan.symbol({ ...exitLeft, at: [1400, 1250] })
  plan.symbol({ ...extinguisher, at: [820, 1390] }).symbol({ ...extinguisher, at: [2040, 1390] })
  plan.symbol({ ...hose, at: [950, 1390] }).symbol({ ...callPoint, at: [390, 1390] })
  plan.symbol({ ...extinguisher, at: [1460, 2150] })
  plan.symbol({ ...firstAid, at: [1620, 2150] }).symbol({ ...defibrillator, at: [900, 1250] })
  plan.symbol({ ...electricity, at: [2540, 1320] }).symbol({ ...noLift, at: [2085, 1940] })
  plan.symbol({ ...here, at: [1400, 1385], size: 130 })

  plan.symbol({ file: 'architectural/North_Pointer', name: 'Kuzey oku', at: [3320, 220], size: 220 })
  // The order here is the order of the rows. Nine entries make the legend 1128 high, so from 420
  // it ends at 1548; each further entry takes 112 and brings it closer to the note at 1720.
  const shown = [
    exitLeft,
    assembly,
    firstAid,
    defibrillator,
    extinguisher,
    hose,
    callPoint,
    electricity,
    here,
  ]
  plan.legend('Lejant', shown, [2720, 420], 690)
  plan.note('Toplanma yeri: ana giriş karşısındaki otopark', [3065, 1720], 600)
  plan.symbol({ ...assembly, at: [2840, 1930], size: 200 })
  // At a scale of 0.6 the picture measures 384 by 240, so its left edge is at 2968, just clear of
  // the assembly sign, which ends at 2940.
  plan.picture(picture, [3160, 2030], [640, 400], 0.6)
  return plan.toText()
}
