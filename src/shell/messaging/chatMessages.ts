import { reactive } from 'vue'
import type { EntityReference } from '@/core/records/types'
import { openForm } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'

export interface ChatMessage {
  chatRecipient?: EntityReference
  chatMessage?: string
}

declare module '@/ui/events' {
  interface AppEvents {
    /** Asks the user for a short message to another one. What `send` rejects stays to be tried again. */
    'write-chat-message': { send(message: Required<ChatMessage>): Promise<unknown> }
  }
}

/** From now on a screen can ask for a message about its record. */
export function offerChatMessages(): void {
  events.on('write-chat-message', async ({ send }) => {
    const { default: body } = await import('./ChatMessageFields.vue')
    const message = reactive<ChatMessage>({})
    await openForm({
      title: t('ABOUT_MESSAGE_SEND'),
      body,
      props: { message },
      saveLabel: t('ACTIONS.SEND'),
      size: 'small',
      onSave: async () => void (await send(message as Required<ChatMessage>)),
    })
  })
}
