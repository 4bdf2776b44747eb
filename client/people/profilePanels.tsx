/*
 * Draws two panels of a profile: the counts of a person's work, and his phone and email address.
 * The second one turns into a form for whoever may edit the person. That form sends only the
 * changed fields with the person's id, and closes after a successful save.
 */
import { currentUser } from 'client/platform/account'
import { numberText } from 'client/platform/numbers'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { EditForm, EditPanel } from 'client/record/card/EditPanel'
import { WholeEmailLink } from 'client/record/EmailLink'
import type { FieldProps } from 'client/record/fields/field'
import { PhoneLink } from 'client/record/PhoneLink'
import { Panel } from 'client/ui/Panel'
import { Properties, Property } from 'client/ui/Properties'
import { useForm } from 'client/ui/useForm'
import { observer } from 'mobx-react-lite'
import type { ProfileCounts, ProfileRow } from 'model/people/peopleMethods'
import { fullNumber } from 'model/platform/phones'
import { EmailField, marksTaken, PhoneField } from './AccountFields'
import { canEditPerson } from './canEditPerson'
import styles from './Profile.module.css'

/**
 * The order here is the order on the screen. The satisfies clause makes the compiler refuse a key
 * that ProfileCounts lacks or a text that does not exist, while the literal types are kept.
 */
const figures = {
  openLeads: 'profile.aciq_sozlesmeler',
  completedLeads: 'profile.ugurlu_sozlesmeler',
  failedLeads: 'profile.ugursuz_sozlesmeler',
  uncompletedTasks: 'profile.bitmemis_tapsiriqlar',
} as const satisfies Partial<Record<keyof ProfileCounts, TextKey>>

/** The counts of what he works on, as far as the person may see it. */
export const FiguresPanel = observer(function FiguresPanel({ counts }: { counts: ProfileCounts }) {
  // The test is for undefined and not for falsy, so a count of zero is still shown: { openLeads:
  // 0, failedLeads: 2 } gives two figures. The cast is needed because Object.keys returns plain
  // strings.
  const shown = (Object.keys(figures) as (keyof typeof figures)[]).filter(name => counts[name] !== undefined)
  // Without any count, an empty frame would remain.
  if (shown.length === 0) return null
  return (
    <Panel>
      <dl className={styles.figures}>
        {shown.map(name => (
          <div key={name}>
            <dt>{t(figures[name])}</dt>
            <dd>{numberText(counts[name]!)}</dd>
          </div>
        ))}
      </dl>
    </Panel>
  )
})

interface PersonProps {
  person: ProfileRow
}

export const ReachPanel = observer(function ReachPanel({ person }: PersonProps) {
  const { emails, profile } = person
  // Only the first address is shown and edited. With an empty list it is undefined, and the row
  // stays without a link.
  const [email] = emails
  return (
    <EditPanel
      name="profile_contact"
      title={t('profile.contact')}
      canEdit={canEditPerson(person)}
      form={close => <ReachForm person={person} onClose={close} />}
    >
      <Properties>
        <Property label={t('profile.phone')}>
          <PhoneLink number={profile.mobile}>{fullNumber(profile.mobile)}</PhoneLink>
        </Property>
        <Property label={t('profile.email')} isLong>
          {email && <WholeEmailLink address={email.address} />}
        </Property>
      </Properties>
    </EditPanel>
  )
})

const ReachForm = observer(function ReachForm({ person, onClose }: PersonProps & { onClose(): void }) {
  const { _id, emails, profile } = person
  const { busy, save } = useSave()
  // The number starts in the same full form that the panel shows, so it counts as changed only
  // when it differs from that.
  const form = useForm({ initialValues: { mobile: fullNumber(profile.mobile), email: emails[0]?.address ?? '' } })
  const field = form.getInputProps as (name: string) => FieldProps

  const submit = (finish: () => Promise<boolean>) => {
    // Settled before the call, from what is typed at that moment. Somebody who changes his own
    // address is told about verifying it, while an administrator who changes another's gets the
    // usual message.
    const asksToVerify = form.isDirty('email') && _id === currentUser()?._id
    return save(
      'editProfileContact',
      async () => {
        if (!(await finish())) return
        const { mobile, email } = form.getValues()
        // Spreading false adds nothing, so an untouched field is absent rather than undefined: a
        // new phone alone sends { mobile } and the id.
        return [{ ...(form.isDirty('mobile') && { mobile }), ...(form.isDirty('email') && { email }) }, _id]
      },
      {
        done: asksToVerify ? 'users.verifyAddress' : 'profile.edited_profile',
        refused: marksTaken(form),
        after: onClose,
      },
    )
  }
  return (
    <EditForm
      name="profile_contact"
      className="mobile_email_form"
      button={{ id: 'botton_mobile_email' }}
      isInLines
      busy={busy}
      isTyped={form.isDirty}
      onSave={submit}
      onCancel={onClose}
    >
      {/* Whoever has founded the company was not asked for one. */}
      <PhoneField
        id="mobile"
        userId={_id}
        label={t('profile.phone')}
        required={!!profile.mobile}
        {...field('mobile')}
      />
      <EmailField id="email" userId={_id} label={t('profile.email')} {...field('email')} />
    </EditForm>
  )
})
