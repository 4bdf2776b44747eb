import { Textarea } from '@mantine/core'
import { IconSend } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { WzSettings } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { useDraft } from 'client/ui/useDraft'
import { observer } from 'mobx-react-lite'
import type { WazzupContactRecord } from 'model/messaging/messages'
import { ChatText, longestMessage } from 'model/messaging/whatsappMethods'
import { samePhone } from 'model/platform/phones'
import { useState } from 'react'
import styles from './CardChat.module.css'
import type { CustomerCard } from './CardChats'

/** Writes over WhatsApp from the card of a customer: where a number has a chat, over the number that it runs on. */
export const CardChat = observer(function CardChat({ kind, id }: CustomerCard) {
  const numbers = useSubscription('reach', kind, [id]).docs.flatMap(({ phones }) => phones)
  const chats = useSubscription('wazzupContactsByNumber', kind, id).documents<WazzupContactRecord>('wpContacts')
  const channels = WzSettings.findOne()?.channels ?? []
  const [chosen, setChosen] = useState<{ phone?: string; channel?: string }>({})
  const phone = chosen.phone ?? (numbers.length === 1 ? numbers[0]! : '')
  const chat = chats.find(each => samePhone(each.phone, phone))
  const channel = chosen.channel ?? chat?.channel ?? channels[0]?.from ?? ''
  const form = useRecordForm({
    start: { text: '' },
    schema: ChatText,
    means: ({ text }) => ({ text, channel, phone }),
    method: 'wazzup.send',
    nameField: 'text',
    args: message => [message],
  })
  useDraft(`whatsapp ${login.userId} ${id}`, form.form)

  async function send() {
    if (!form.typed.text.trim()) return showAlert('danger', t('messageEmptyError'))
    if (!phone) return showAlert('danger', t('errorPhone'))
    await form.submit(true)
  }
  return (
    <form
      ref={form.element}
      id="wzSendForm"
      className={styles.form}
      inert={form.isHeld}
      noValidate
      onSubmit={event => {
        event.preventDefault()
        void send()
      }}
    >
      <SelectField
        id="sendChannel"
        name="sendChannel"
        label={t('wzChannelPhone')}
        value={channel}
        onChange={channel => setChosen({ ...chosen, channel })}
        choices={channels.map(({ from }) => ({ value: from, label: from }))}
      />
      <SelectField
        id="sendNumber"
        name="sendNumber"
        label={t('_number')}
        prompt={{ value: '', label: t('chooseNumber') }}
        value={phone}
        onChange={phone => setChosen({ ...chosen, phone })}
        choices={numbers.map(number => ({ value: number, label: number }))}
      />
      <Textarea
        {...form.field('text')}
        id="textMessage"
        name="textMessage"
        className={styles.text}
        label={t('contact.metn')}
        rows={4}
        resize="vertical"
        maxLength={longestMessage - 1}
      />
      <SaveButton
        type="submit"
        name="send"
        className={styles.send}
        busy={form.busy}
        leftSection={<IconSend size={16} stroke={1.75} />}
      >
        {t('contact.gonder')}
      </SaveButton>
    </form>
  )
})
