import { TextInput } from '@mantine/core'
import { IconSend } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { WzSettings } from 'client/platform/collections'
import { login } from 'client/platform/login'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { useDraft } from 'client/ui/useDraft'
import { observer } from 'mobx-react-lite'
import { type ChatRow, ChatText, longestMessage } from 'model/messaging/whatsappMethods'
import { useRef, useState } from 'react'
import { chatPath } from './chatNames'
import styles from './SendBar.module.css'

interface SendBarProps {
  chat: ChatRow | undefined
  phone: string
  onSent(): void
}

/** Writes over the number that the customer wrote to, unless somebody chooses another one. */
export const SendBar = observer(function SendBar({ chat, phone, onSent }: SendBarProps) {
  const channels = WzSettings.findOne()?.channels ?? []
  const [chosen, setChosen] = useState<string>()
  const channel = chosen ?? chat?.channel ?? channels[0]?.from ?? ''
  const field = useRef<HTMLInputElement>(null)
  const form = useRecordForm({
    start: { text: '' },
    schema: ChatText,
    means: ({ text }) => ({ text, channel, phone }),
    method: 'wazzup.send',
    nameField: 'text',
    args: message => [message],
    onSaved({ answer }) {
      onSent()
      if (answer._id !== chat?._id) go(chatPath(answer._id))
    },
  })
  useDraft(`chat ${login.userId} ${chat?._id}`, form.form)

  async function send() {
    field.current?.focus()
    if (!form.typed.text.trim()) return showAlert('danger', t('messageEmptyError'))
    if (!phone) return showAlert('danger', t('errorPhone'))
    await form.submit(true)
  }
  return (
    <form ref={form.element} className={styles.bar} onSubmit={event => event.preventDefault()}>
      <TextInput
        {...form.field('text')}
        ref={field}
        name="messageText"
        className={styles.text}
        aria-label={t('whatsapp.typeMessage')}
        placeholder={t('whatsapp.typeMessage')}
        maxLength={longestMessage}
        autoComplete="off"
        readOnly={form.busy}
      />
      <SelectField
        name="sendChannel"
        className={styles.channel}
        aria-label={t('channel')}
        value={channel}
        onChange={setChosen}
        choices={channels.map(({ from }) => ({ value: from, label: from }))}
      />
      <SaveButton
        className={`sendMessage ${styles.send}`}
        busy={form.busy}
        leftSection={<IconSend size={16} stroke={1.75} />}
        aria-label={t('contact.gonder')}
        // The keyboard of a phone stays open.
        onMouseDown={event => event.preventDefault()}
        onClick={() => void send()}
      >
        {t('contact.gonder')}
      </SaveButton>
    </form>
  )
})
