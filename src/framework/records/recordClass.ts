import { shallowRef } from 'vue'
import type { TulanRecord } from '@/core/records/types'
import { entityInterfacesService } from '@/framework/modules/entityInterfacesService'
import type { InterfaceName } from '@/framework/modules/registry/interfaceNames'

/** What the server's class of a record can do. A record that doesn't name its class gets the name. */
export function useRecordClass(address: string, record: () => TulanRecord) {
  const interfaces = shallowRef<string[]>([])

  async function read(): Promise<string[]> {
    const { getClassByAddress, getInterfaces } = entityInterfacesService
    const className = record()._class ?? (await getClassByAddress(address))
    if (!className) return []
    record()._class ??= className
    return (interfaces.value = await getInterfaces(className))
  }
  const known = read().catch((): string[] => [])

  return {
    has: (name: InterfaceName) => interfaces.value.includes(name),
    /** As soon as it is known. */
    hasEventually: async (name: InterfaceName) => (await known).includes(name),
  }
}
