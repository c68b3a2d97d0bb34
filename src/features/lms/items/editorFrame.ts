/** What the editors of items and of compiled videos are told by their host. */
export interface EditorFrameProps {
  /** As the host counts its rows. */
  displayNumber?: string
  isFirst?: boolean
  isLast?: boolean
  beingEdited?: boolean
  courseBeingEdited?: boolean
  /** The summary row only. */
  suppressEditableFields?: boolean
  /** Its edit button is always there, since it closes the dialog. */
  inDialog?: boolean
}

/** With the answers to the buttons of the row, which editors hand on to their frame. */
export interface EditorProps extends EditorFrameProps {
  onToggleEdit?: () => void
  onDuplicate?: () => void
  onRemove?: () => void
  onMoveUp?: () => void
  onMoveDown?: () => void
}
