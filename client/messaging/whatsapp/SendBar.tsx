/*
 * Holds the field, the channel select and the button under an open or a new chat. Sending goes
 * through useChatForm, which reports the id of the chat that was written to. If that is another
 * chat than the one shown, the bar leads there, and a variable outside the component carries the
 * focus over to the bar that is mounted next.
 */
import { Textarea } from '@mantine/core'
import { IconSend } from '@tabler/icons-react'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { type ChatRow, longestMessage } from 'model/messaging/whatsappMethods'
import { useEffect, useRef } from 'react'
import { chatPath } from './chatNames'
import styles from './SendBar.module.css'
import { goOnIn, useChatForm } from './useChatForm'

interface SendBarProps {
  chat: ChatRow | undefined
  phone: string
  onSent(): void
}

/** The chat that has just begun: it opens anew, and its writer goes on in it. */
let begun = ''

/** Writes over the number that the customer wrote to, unless somebody chooses another one. */
export const SendBar = observer(function SendBar({ chat, phone, onSent }: SendBarProps) {
  const field = useRef<HTMLTextAreaElement>(null)
  const { form, channel, send } = useChatForm({
    phone,
    channel: chat?.channel,
    name: chat?._id,
    onSent(id) {
      onSent()
      // An answer in the same chat ends here: there is no other address to go to.
      if (id === chat?._id) return
      // Has to be set before go, since the new chat mounts a new SendBar that compares its id with
      // this while it first renders.
      begun = id
      goOnIn(id)
      go(chatPath(id))
    },
  })
  // By now autoFocus has been decided. Without clearing this, opening the same chat again later
  // would take the focus once more.
  useEffect(() => {
    begun = ''
  }, [])
  return (
    <form ref={form.element} className={styles.bar} onSubmit={event => event.preventDefault()}>
      <Textarea
        {...form.field('text')}
        ref={field}
        autoFocus={chat?._id === begun}
        name="messageText"
        aria-label={t('whatsapp.typeMessage')}
        placeholder={t('whatsapp.typeMessage')}
        maxLength={longestMessage}
        autoComplete="off"
        autosize
        maxRows={6}
      />
      <SelectField {...channel} className={styles.channel} aria-label={t('channel')} />
      <SaveButton
        className={`sendMessage ${styles.send}`}
        busy={form.busy}
        leftSection={<IconSend />}
        aria-label={t('contact.gonder')}
        // The keyboard of a phone stays open.
        onMouseDown={event => event.preventDefault()}
        onClick={() => {
          // The focus returns within the click itself, before send begins its asynchronous work.
          field.current?.focus()
          void send()
        }}
      >
        {t('contact.gonder')}
      </SaveButton>
    </form>
  )
})
