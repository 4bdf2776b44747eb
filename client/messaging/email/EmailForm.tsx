/*
 * Draws the form in which a mail is written, once it is known whether the person or the company
 * has a mailbox connected. The outer part waits for the mailboxes and decides between a skeleton,
 * a notice and the fields. The inner part hands its options to useEmailForm and binds the values,
 * receivers and uploads that come back to the inputs. Sending goes through the submit of that same
 * hook, and the button is busy while files are still being uploaded.
 */
import { TextInput } from '@mantine/core'
import { IconSend } from '@tabler/icons-react'
import { Receivers } from 'client/messaging/Receivers'
import { useSubscription } from 'client/platform/connection'
import { isDesktop } from 'client/platform/device'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { named } from 'client/record/fields/choices'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { FileInput } from 'client/ui/FileInput'
import { RichText } from 'client/ui/RichText'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { useEver } from 'client/ui/useLast'
import { observer } from 'mobx-react-lite'
import { EmailSenderType } from 'model/platform/codes'
import { type ReactNode, useState } from 'react'
import styles from './EmailForm.module.css'
import { NoMailbox, useMailboxes } from './mailboxes'
import { type EmailFormOptions, useEmailForm } from './useEmailForm'

interface EmailFormProps extends EmailFormOptions {
  /** Draws a part that guards what is typed. */
  guard?(isTyped: () => boolean): ReactNode
  /** One writes at once: whom it goes to, or the text where that is known. */
  autoFocus?: boolean
  /** A further button. */
  beside?: ReactNode
}

/** Every mail is written here: on cards, in the mailbox and to all who are ticked in a list. */
export const EmailForm = observer(function EmailForm(props: EmailFormProps) {
  // Four states come out of this: nothing known yet gives the skeleton, no mailbox gives the
  // notice, a mailbox gives the fields, and one that was lost meanwhile gives the notice above the
  // fields, which stay mounted with their text.
  const { ready, own, company } = useMailboxes()
  const isConnected = !!own || !!company
  // Somebody may disconnect the mailbox while a colleague writes: his mail waits for the next one.
  const wasConnected = useEver(isConnected)
  // Only the first render counts, as useState ignores its argument later. It stays true after the
  // mailboxes have come, and so tells Fields that the dialog opened before there was an input to
  // focus.
  const [isLate] = useState(!ready && !isConnected)
  if (!ready && !wasConnected) return <SkeletonRows count={4} />
  return (
    <>
      {ready && !isConnected && <NoMailbox />}
      {wasConnected && <Fields {...props} isLate={isLate} />}
    </>
  )
})

interface FieldsProps extends EmailFormProps {
  /** They were not there when their dialog opened: it has nothing in focus but its cross. */
  isLate: boolean
}

/**
 * What concerns only the drawing is taken out here; all other options go on to useEmailForm.
 */
const Fields = observer(function Fields({ guard, beside, autoFocus, isLate, ...options }: FieldsProps) {
  const { own, company } = useMailboxes()
  const { docs: templates } = useSubscription('emailTemplates')
  const { Private, Company } = EmailSenderType
  const hasBoth = !!own && !!company
  // With a single mailbox there is nothing to choose, so a mailbox preset by the caller is
  // dropped: it might be the one that is not connected.
  const email = useEmailForm({ ...options, mailbox: hasBoth ? options.mailbox : undefined })
  const { form, element, field, typed, busy, isHeld, isTyped, submit, receivers, uploads } = email
  const count = receivers.all.length
  // Settled once at mounting, so that adding the first receiver does not move the focus. With
  // autoFocus on a desktop, no receivers give 'to' and two known ones give 'text'; without
  // autoFocus or on other devices neither field asks for the focus.
  const [first] = useState(() => autoFocus && isDesktop() && (count === 0 ? 'to' : 'text'))
  return (
    <Form form={{ element, isHeld }} id="sendEmail" className={styles.form}>
      {guard?.(isTyped)}
      <FileInput
        uploads={uploads}
        id="emailFiles"
        label={t('insertFile')}
        disabled={busy}
        removeMark={() => ({ id: 'removeEmailAttachment' })}
        beside={
          <div className={styles.buttons}>
            {beside}
            <SaveButton
              busy={busy || uploads.busy}
              title={uploads.busy ? t('emails.waitsForFiles') : undefined}
              leftSection={<IconSend />}
              onClick={() => submit(true)}
            >
              {options.isBulk && count > 0 ? t('emails.sendTo', { count }) : t('contact.gonder')}
            </SaveButton>
          </div>
        }
      >
        <FieldGrid>
          {hasBoth && (
            <SelectField
              name="emailFrom"
              label={t('contact.emailKimden')}
              value={typed.emailFrom || String(options.mailbox ?? Private)}
              onChange={type => form.setFieldValue('emailFrom', type)}
              choices={[
                { value: String(Private), label: `${t('emails.private')} (${own})` },
                { value: String(Company), label: `${t('menu.company')} (${company})` },
              ]}
            />
          )}
          <SelectField
            id="emailTemplate"
            label={t('template')}
            value={typed.template}
            onChange={id => {
              form.setFieldValue('template', id)
              // A template that is found replaces the whole text, including what was typed before.
              // The empty prompt matches no template: the choice is cleared and the text stays as
              // it is.
              const template = templates.find(({ _id }) => _id === id)
              if (template) form.setFieldValue('html', template.html)
            }}
            prompt={{ value: '', label: t('template') }}
            choices={templates.map(named)}
          />
          <WideField>
            <Receivers
              receivers={receivers}
              name="emailTo"
              autoFocus={first === 'to'}
              error={count === 0 ? form.errors.emailTo : undefined}
              maxLength={320}
            />
          </WideField>
          <WideField>
            <TextInput
              {...field('subject')}
              name="emailSubject"
              label={t('contact.movzu')}
              maxLength={255}
              autoFocus={isLate && options.isBulk}
              data-autofocus
            />
          </WideField>
          <WideField>
            <RichText
              value={typed.html}
              onChange={html => form.setFieldValue('html', html)}
              label={t('contact.metn')}
              id="emailHtml"
              autoFocus={first === 'text'}
              startsAbove={!form.isDirty('html')}
              error={form.errors.html}
              readOnly={busy}
            />
          </WideField>
        </FieldGrid>
      </FileInput>
    </Form>
  )
})
