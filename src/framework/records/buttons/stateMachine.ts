/** The states that records of a kind go through. */
export interface LifeCycle {
  /** The states that may follow each one. */
  next: Readonly<Record<string, readonly string[]>>
  /** Those that may follow any state that `next` doesn't name. */
  others?: readonly string[]
  /** Keys of what the buttons say, by the state that they lead to. */
  actions: Readonly<Record<string, string>>
  /** States that refuse or stop the record; their buttons stand out. */
  stops?: readonly string[]
  /** The record's field; "state" unless given. */
  field?: string
}
