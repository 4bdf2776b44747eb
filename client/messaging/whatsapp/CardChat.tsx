/*
 * Draws the form that writes a WhatsApp message from a customer's card. Two subscriptions feed it:
 * one brings the phone numbers of the record, the other the chats held with them. The number in
 * the select decides which chat is matched, and the channel of that chat goes to useChatForm with
 * the number and the record's id. What the hook gives back fills the channel select, the text
 * field and the send button.
 */
import { Textarea } from '@mantine/core'
import { IconSend } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { isHidden } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import type { Chat } from 'model/messaging/whatsappMethods'
import { longestMessage } from 'model/messaging/whatsappMethods'
import { samePhone } from 'model/platform/phones'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import styles from './CardChat.module.css'
import type { CustomerCard } from './CardChats'
import { useChatForm } from './useChatForm'

/** Writes over WhatsApp from the card of a customer: where a number has a chat, over the number that it runs on. */
export const CardChat = observer(function CardChat({ kind, id }: CustomerCard) {
  const reach = useSubscription('reach', kind, [id])
  const numbers = reach.docs.flatMap(({ phones }) => phones)
  const chats = useSubscription('wazzupContactsByNumber', kind, id).documents<Chat>('wpContacts')
  const [chosen, setChosen] = useState<string>()
  // A single number is taken without asking. With two or more the select stays on its empty prompt
  // until somebody picks, and with none the phone is ''.
  const phone = chosen ?? (numbers.length === 1 ? numbers[0]! : '')
  // A number without a chat gives undefined here, and useChatForm then gets no channel to start
  // from.
  const chat = chats.find(each => samePhone(each.phone, phone))
  const { form, channel, send } = useChatForm({ phone, channel: chat?.channel, name: id })
  return (
    <Form form={form} id="wzSendForm" className={styles.form}>
      <SelectField {...channel} id="sendChannel" label={t('wzChannelPhone')} />
      <SelectField
        id="sendNumber"
        name="sendNumber"
        label={t('_number')}
        prompt={{ value: '', label: t('chooseNumber') }}
        value={phone}
        onChange={setChosen}
        choices={numbers.map(number => ({ value: number, label: number }))}
        description={
          reach.ready &&
          numbers.length === 0 &&
          t(isHidden(recordKinds[kind].module, 'phones') ? 'whatsapp.phonesHidden' : 'whatsapp.noPhone')
        }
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
      <SaveButton name="send" className={styles.send} busy={form.busy} leftSection={<IconSend />} onClick={send}>
        {t('contact.gonder')}
      </SaveButton>
    </Form>
  )
})
