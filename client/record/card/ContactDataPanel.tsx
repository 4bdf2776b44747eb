/*
 * Shows the phones, emails, social profiles and web site of a record, and edits all four in one
 * form. The panel draws from the card's present record, while the form turns the record into rows
 * once, when it opens, and works on those. Saving turns the rows back into entries and sends only
 * the fields that were changed, together with what `seenLists` makes of the record as it was at
 * opening. The right to see a field decides both whether it is shown and whether it can be edited.
 */
import { TextInput } from '@mantine/core'
import {
  type Icon,
  IconAt,
  IconBrandFacebook,
  IconBrandGoogle,
  IconBrandInstagram,
  IconBrandLinkedin,
  IconBrandSkype,
  IconBrandTelegram,
  IconBrandTwitter,
  IconBrandVk,
  IconDots,
  IconWorld,
} from '@tabler/icons-react'
import { can, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t, textOf } from 'client/platform/texts'
import { MultiValueEditor } from 'client/record/fields/MultiValueEditor'
import { collectEntries, typeLabel, valueRows } from 'client/record/fields/valueRows'
import { SiteLink } from 'client/record/SiteLink'
import { keyboardFor } from 'client/ui/keyboards'
import { Properties, Property } from 'client/ui/Properties'
import { useForm } from 'client/ui/useForm'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import type { SocialType } from 'model/platform/codes'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import type { CardRecord, OpenCard } from './cardSpec'
import { EditForm, EditPanel } from './EditPanel'
import { EmailProperties, PhoneProperties, ReachLine } from './reach'
import { seenLists } from './seenLists'

/**
 * Typed as a `Record` over `SocialType`, so a type added there does not compile until it has an
 * icon here.
 */
const socialIcons: Record<SocialType, Icon> = {
  facebook: IconBrandFacebook,
  twitter: IconBrandTwitter,
  instagram: IconBrandInstagram,
  telegram: IconBrandTelegram,
  linkedIn: IconBrandLinkedin,
  googlePlus: IconBrandGoogle,
  vk: IconBrandVk,
  skype: IconBrandSkype,
  mailRu: IconAt,
  other: IconDots,
}

/**
 * The fields that hold lists of entries. The web site is a single text and is handled apart from
 * them throughout.
 */
type ListName = 'phones' | 'emails' | 'social'

interface ContactDataProps {
  card: OpenCard
  /**
   * `changes` may touch the web site as well, but `seen` covers the lists only: the web site goes
   * without its earlier value.
   */
  method: MethodTaking<[id: string, changes: Pick<CardRecord, ListName | 'web_site'>, seen: Pick<CardRecord, ListName>]>
  saveId: string
}

/** How to reach the person or the company. */
export const ContactDataPanel = observer(function ContactDataPanel(props: ContactDataProps) {
  const { card } = props
  // A missing list counts as an empty one, so the sum and the `map` below need no checks.
  const { phones = [], emails = [], social = [], web_site } = card.record
  const { module } = recordKinds[card.facts.kind]
  const isEmpty = phones.length + emails.length + social.length === 0 && !web_site
  // Only the first social profile carries the label: of three, index 0 has it and 1 and 2 pass
  // `false`. The index is also the key, so a row is known by its place and not by its link.
  return (
    <EditPanel
      name="profile_contact"
      title={t('profile.contact')}
      canEdit={can(module, 'edit')}
      form={close => <ContactDataForm {...props} onClose={close} />}
    >
      {isEmpty && t('melumat_yoxdur')}
      <Properties>
        {canSee(module, 'phones') && <PhoneProperties phones={phones} />}
        {canSee(module, 'emails') && <EmailProperties emails={emails} />}
        {canSee(module, 'social') &&
          social.map(({ type, link }, index) => (
            <Property key={index} label={index === 0 && t('contact.sosial_sebeke_profileri')} isLong>
              <ReachLine icon={socialIcons[type]} title={textOf(typeLabel('social', type))}>
                <SiteLink typed={link} />
              </ReachLine>
            </Property>
          ))}
        {canSee(module, 'web_site') && web_site && (
          <Property label={t('contact.web')} isLong>
            <ReachLine icon={IconWorld}>
              <SiteLink typed={web_site} />
            </ReachLine>
          </Property>
        )}
      </Properties>
    </EditPanel>
  )
})

/**
 * The form holds values for all four fields, even those the person may not see. Such a field gets
 * no editor, so it never becomes dirty and is left out of what is sent. Whoever adds a field here
 * should keep that link between `canSee` and the editor.
 */
const ContactDataForm = observer(function ContactDataForm(props: ContactDataProps & { onClose(): void }) {
  const { card, method, saveId, onClose } = props
  const { facts, record } = card
  const { module } = recordKinds[facts.kind]
  const { busy, save } = useSave()
  // The record as it was when the rows were made from it. `card.record` may change while the form
  // is open, and the method must be told what the person started from, not what has arrived since.
  const [opened] = useState(record)
  const form = useForm({
    initialValues: {
      phones: valueRows('phones', record.phones),
      emails: valueRows('emails', record.emails),
      social: valueRows('social', record.social),
      web_site: record.web_site ?? '',
    },
  })

  // `EditForm` calls this with its own `finish`. The arguments are given to `save` as a function
  // because they can only be put together once `finish` is through.
  const submit = (finish: () => Promise<boolean>) =>
    save(
      method,
      async () => {
        if (!(await finish())) return
        // Asked for afresh here, since `finish` may have changed the values during this very
        // submit.
        const { phones, emails, social, web_site } = form.getValues()
        // Spreading `false` adds nothing, so with only the emails edited this is `{ emails: [...]
        // }`. A web site that was cleared is still sent, as an empty text; a field that is absent
        // was not touched.
        const changes = {
          ...(form.isDirty('phones') && { phones: collectEntries('phones', phones) }),
          ...(form.isDirty('emails') && { emails: collectEntries('emails', emails) }),
          ...(form.isDirty('social') && { social: collectEntries('social', social) }),
          ...(form.isDirty('web_site') && { web_site }),
        }
        return [record._id, changes, seenLists(opened, changes)]
      },
      { done: 'contact.melumat_redakte', after: onClose },
    )

  // What the three list editors have in common. `onChange` comes from the form, so that each edit
  // reaches the values and the dirty state that `submit` relies on.
  const rows = (kind: ListName) => ({
    kind,
    host: 'card' as const,
    rows: form.values[kind],
    onChange: form.getInputProps(kind).onChange,
  })
  return (
    <EditForm
      name="profile_contact"
      className="edit_profile_contact"
      busy={busy}
      onSave={submit}
      onCancel={onClose}
      isTyped={form.isDirty}
      button={{ id: saveId }}
    >
      {canSee(module, 'phones') && <MultiValueEditor {...rows('phones')} />}
      {canSee(module, 'emails') && <MultiValueEditor {...rows('emails')} />}
      {canSee(module, 'social') && (
        <MultiValueEditor {...rows('social')} label={t('contact.sosial_sebeke_profileri')} />
      )}
      {canSee(module, 'web_site') && (
        <TextInput
          name="web"
          label={t('contact.web')}
          autoComplete="off"
          {...keyboardFor('web_site')}
          {...form.getInputProps('web_site')}
        />
      )}
    </EditForm>
  )
})
