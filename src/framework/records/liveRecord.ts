/**
 * An object that always stands for the current record. It can be destructured, passed on and captured in a
 * closure: when the record is replaced, every holder reads and writes the new one.
 */
export const liveRecord = <Kind extends object>(current: () => Kind): Kind =>
  new Proxy({} as Kind, {
    get: (_, name) => Reflect.get(current(), name),
    set: (_, name, value) => Reflect.set(current(), name, value),
    has: (_, name) => Reflect.has(current(), name),
    deleteProperty: (_, name) => Reflect.deleteProperty(current(), name),
    ownKeys: () => Reflect.ownKeys(current()),
    getOwnPropertyDescriptor: (_, name) => Reflect.getOwnPropertyDescriptor(current(), name),
    defineProperty: (_, name, descriptor) => Reflect.defineProperty(current(), name, descriptor),
  })
