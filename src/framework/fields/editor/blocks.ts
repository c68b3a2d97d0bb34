import type { InjectionKey } from 'vue'
import DOMPurify from 'dompurify'
import { newRecordId } from '@/core/recordId'

/** A paragraph, a heading, a list, or whatever a feature adds. */
export interface Block {
  id?: string
  type: string
  data: Record<string, unknown>
}

export interface RichContent {
  _class?: string
  blocks: Block[]
}

/** What the blocks of one document share. */
export interface BlockEditor {
  readonly blocks: readonly Block[]
  /** For a change that concerns several blocks; each writes its own data through its model. */
  write(blocks: Block[]): void
  readonly beingEdited: boolean
  /** The document is shown filled in for `additionalParams`. */
  readonly final: boolean
  readonly additionalParams: Readonly<Record<string, unknown>>
  readonly entity: object | undefined
}
export const blockEditorKey: InjectionKey<BlockEditor> = Symbol('block editor')

export const newBlock = (type: string, data: Block['data'] = {}): Block => ({ id: newRecordId(), type, data })

export const emptyContent = (): RichContent => ({
  _class: 'com.halvestor.model.content.editorjs.EditorJsRichContent',
  blocks: [],
})

/** Text with the little markup that it may have. */
export const cleanMarkup = (markup: unknown): string =>
  DOMPurify.sanitize(String(markup ?? ''), {
    ALLOWED_TAGS: ['b', 'strong', 'i', 'em', 'u', 'mark', 'code', 'a', 'br'],
    ALLOWED_ATTR: ['href', 'target', 'rel'],
  })

/** The texts of a list; some documents keep each as an object with texts below it. */
export const listItems = (data: Block['data']): string[] =>
  ((data.items ?? []) as (string | { content?: string; items?: unknown })[]).flatMap((item) =>
    typeof item === 'string' ? [item] : [item.content ?? '', ...listItems({ items: item.items })],
  )
