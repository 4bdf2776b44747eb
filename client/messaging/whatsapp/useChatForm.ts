import { maySend } from 'client/platform/alerts'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { moveDraft, useDraft } from 'client/ui/useDraft'
import { ChatText } from 'model/messaging/whatsappMethods'
import { useState } from 'react'
import { openChannels } from './channels'
import { chatNumber } from './chatNames'

interface ChatFormProps {
  phone: string
  /** The number of ours that the customer wrote to: it is answered from there, unless somebody chooses another one. */
  channel?: string
  /** Whose message it is, so that it waits for whoever comes back. */
  name: string | undefined
  /** Hears in which chat it stands. */
  onSent?(chat: string): void
}

const draftIn = (chat: string | undefined) => `chat ${chat}`

/** A new chat has begun: what was typed on meanwhile is its next message. */
export const goOnIn = (chat: string) => moveDraft(draftIn(undefined), draftIn(chat))

/** A message over WhatsApp that is being written. */
export function useChatForm({ phone, channel: known, name, onSent }: ChatFormProps) {
  const channels = openChannels()
  const [chosen, setChosen] = useState<string>()
  const channel = chosen ?? (channels.find(({ from }) => from === known) ?? channels[0])?.from ?? ''
  const form = useRecordForm({
    start: { text: '' },
    schema: ChatText,
    means: ({ text }) => ({ text, channel, phone }),
    method: 'wazzup.send',
    nameField: 'text',
    goesOn: true,
    args: message => [message],
    onSaved: ({ answer }) => onSent?.(answer._id),
  })
  useDraft(draftIn(name), form.form)
  return {
    form,
    /** What the select of our numbers shows. */
    channel: {
      name: 'sendChannel',
      value: channel,
      onChange: setChosen,
      choices: channels.map(({ from }) => ({ value: from, label: chatNumber(from) })),
    },
    async send() {
      const hasText = maySend(form.typed.text.trim() !== '', t('messageEmptyError'))
      if (hasText && maySend(phone !== '', t('errorPhone'))) await form.submit(true)
    },
  }
}
