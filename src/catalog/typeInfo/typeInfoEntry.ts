import type { RecordAddress } from '../addresses'

/** How records of a type are shown, and where their pages are. */
export interface TypeInfoEntry {
  /**
   * The address of the record pages, without the record's id. May hold places such as
   * "${entityArrayItem.parentId}". "#" or nothing when the type has no page.
   */
  href?: string
  icon?: string
  /** Style class of links. */
  clazz?: string
  /** Translation key. */
  name?: string
  /** "internal": links show the internal unique name, or else a short unique name. */
  uniqueName?: string
  /** Where the server keeps the records. */
  address?: RecordAddress
  /**
   * The fields that tell records of one name apart where they can be chosen: numbers, references, or codes with the
   * name of their labels.
   */
  tellApart?: readonly (string | { field: string; label: string })[]
}

export interface TypeInfoTable {
  /** Entries by type code or class. */
  valueMap: Record<string, TypeInfoEntry>
  /** Aliases: the type on the left is shown with the entry of the type on the right. */
  keyMap: Record<string, string>
}
