import { shallowRef, watch } from 'vue'
import type { TulanRecord } from '@/core/records/types'
import { entityInterfacesService } from '@/framework/modules/entityInterfacesService'
import type { InterfaceName } from '@/catalog/recordTypes/interfaceNames'

/** What the server's class of a record can do. A record without `_class` gets it from its address. */
export function useRecordClass(address: string, record: () => TulanRecord) {
  const interfaces = shallowRef<string[]>([])

  async function read(): Promise<string[]> {
    const { getClassByAddress, getInterfaces } = entityInterfacesService
    const className = record()._class ?? (await getClassByAddress(address))
    if (!className) return []
    record()._class ??= className
    const own = await getInterfaces(className)
    // A subclass without an entry of its own can do what the class at its address can.
    return (interfaces.value = own.length
      ? own
      : await getInterfaces((await getClassByAddress(address)) ?? ''))
  }
  let known: Promise<string[]>
  watch(record, () => (known = read().catch((): string[] => [])), { immediate: true })

  return {
    has: (name: InterfaceName) => interfaces.value.includes(name),
    /** As soon as it is known. */
    hasEventually: async (name: InterfaceName) => (await known).includes(name),
  }
}
