import { classRegistry, FabricObject, Group, Rect } from 'fabric'
import type { StoredObject } from './format'
import { addressToStore } from './pictureAccess'

const placement = [
  ...(['left', 'top', 'originX', 'originY', 'angle'] as const),
  ...(['scaleX', 'scaleY', 'skewX', 'skewY', 'flipX', 'flipY'] as const),
]

/**
 * Stands where something can't be shown, such as a picture of a foreign server. It can be moved and deleted,
 * and is saved as what it stands for.
 */
export class KeptObject extends Rect {
  static override type = 'Image'
  readonly stored: StoredObject

  constructor(stored: StoredObject) {
    const { width, height, radius, strokeWidth = stored.type === 'Image' ? 0 : 1 } = stored
    const side = Number(radius) * 2 || 100
    super({
      ...Object.fromEntries(placement.filter((key) => key in stored).map((key) => [key, stored[key]])),
      width: Number(width) || side,
      height: Number(height) || side,
      strokeWidth: Number(strokeWidth),
    })
    this.stored = stored
    this.objectId = stored.objectId as string | undefined
  }

  override toObject(): never {
    const drawn = super.toObject()
    return { ...this.stored, ...Object.fromEntries(placement.map((key) => [key, drawn[key]])) } as never
  }

  override _render(context: CanvasRenderingContext2D): void {
    const { width, height } = this
    const [x, y] = [width / 2, height / 2]
    context.fillStyle = '#f0f2f4'
    context.fillRect(-x, -y, width, height)
    context.strokeStyle = '#8a96a0'
    context.lineWidth = Math.max(width, height) / 100
    context.strokeRect(-x, -y, width, height)
    context.beginPath()
    context.moveTo(-x, -y)
    context.lineTo(x, y)
    context.moveTo(x, -y)
    context.lineTo(-x, y)
    context.stroke()
  }
}

/** Every address that drawing this would load, but for the members of a group, which are asked on their own. */
function addressesIn(value: unknown, key = ''): string[] {
  if (typeof value === 'string') return key === 'src' || key === 'source' ? [value] : []
  if (!value || typeof value !== 'object') return []
  return Object.entries(value).flatMap(([name, part]) => addressesIn(part, name))
}

/** Whether a symbol of the client itself couldn't be loaded. */
export const lacksSymbol = (object: FabricObject): boolean =>
  object instanceof Group
    ? object.getObjects().some(lacksSymbol)
    : object instanceof KeptObject &&
      addressesIn(object.stored).some((address) => addressToStore(address).startsWith('/asset/'))

/** How a picture may be asked for; nothing when it may not. */
export type PictureAccess = (address: string) => { crossOrigin: 'anonymous' | 'use-credentials' } | undefined

interface Reviver {
  fromObject(stored: object): Promise<unknown>
}

async function revive(stored: StoredObject, access: PictureAccess): Promise<FabricObject> {
  const { objects, ...own } = stored
  try {
    if (!addressesIn(own).every(access)) return new KeptObject(stored)
    const revived = await classRegistry.getClass<Reviver>(stored.type).fromObject({
      ...own,
      ...(objects && { objects: objects.map((member) => ({ type: memberType, member, access })) }),
      // Otherwise the address would be saved with the origin of today's page.
      ...(typeof own.src === 'string' && {
        ...access(own.src),
        src: addressToStore(own.src),
        srcFromAttribute: true,
      }),
    })
    return revived instanceof FabricObject ? revived : new KeptObject(stored)
  } catch {
    return new KeptObject(stored)
  }
}

/** Groups look up by type how to make their members, and drop those that fail. */
const memberType = 'StoredMember'
const memberReviver = {
  fromObject: ({ member, access }: { member: StoredObject; access: PictureAccess }) => revive(member, access),
}

/**
 * Makes canvas objects of stored ones. What can't be shown, or would be loaded from elsewhere, becomes a
 * `KeptObject`, so that saving loses nothing.
 */
export function reviveObjects(stored: StoredObject[], access: PictureAccess): Promise<FabricObject[]> {
  classRegistry.setClass(memberReviver, memberType)
  return Promise.all(stored.map((object) => revive(object, access)))
}
