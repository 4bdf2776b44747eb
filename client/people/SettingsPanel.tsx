/*
 * Shows a person's account settings and, for whoever may edit them, a form in their place. The
 * form copies the person's values when it opens, tracks which of them differ, and sends only those
 * together with the person's id. Which fields appear depends on whether the one who looks and the
 * one who is edited are administrators. After a successful save the form closes, and the address
 * follows a changed username.
 */
import { Input, Switch } from '@mantine/core'
import { isRoot } from 'client/platform/account'
import { Languages, User_Groups_Data } from 'client/platform/collections'
import { go, route } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { EditForm, EditPanel } from 'client/record/card/EditPanel'
import type { FieldProps } from 'client/record/fields/field'
import { genderName } from 'client/record/names'
import { Properties, Property } from 'client/ui/Properties'
import { SelectField } from 'client/ui/SelectField'
import { useForm } from 'client/ui/useForm'
import { observer } from 'mobx-react-lite'
import { profilePath } from 'model/accounts/userHelpers'
import type { EmployeeSettings } from 'model/people/account'
import type { ProfileRow } from 'model/people/peopleMethods'
import { ConfirmationField, marksTaken, PasswordField, UsernameField } from './AccountFields'
import { canEditPerson } from './canEditPerson'
import { ActiveSelect, GenderSelect, LanguageSelect, userGroups } from './selects'

interface PersonProps {
  person: ProfileRow
}

/** How somebody signs in, what he reads and hears, and what administrators let him do. */
export const SettingsPanel = observer(function SettingsPanel({ person }: PersonProps) {
  const { username, profile } = person
  // No group may be found, and the row then says so instead of staying blank.
  const group = User_Groups_Data.get(profile.groupId ?? '')
  const state = (isOn: boolean) => t(isOn ? 'users.serviceOn' : 'users.serviceOff')
  // An administrator has no group row, just as the form offers none for him.
  return (
    <EditPanel
      name="profile_settings"
      title={t('profile.settings')}
      canEdit={canEditPerson(person)}
      form={close => <SettingsForm person={person} onClose={close} />}
    >
      <Properties>
        <Property label={t('profile.lng')}>{Languages.findOne({ attr: profile.language })?.name}</Property>
        <Property label={t('profile.gender')}>{genderName(profile.gender)}</Property>
        <Property label={t('accounts.username')}>{username}</Property>
        <Property label={t('sms.smsService')}>{state(profile.smsActive)}</Property>
        <Property label={t('emailSettings.emailService')}>{state(profile.emailActive)}</Property>
        <Property label={t('callService')}>{state(profile.callActive)}</Property>
        {!profile.isRoot && (
          <Property label={t('users.istifadeci_kategorisi')}>{group?.name ?? t('users.noGroup')}</Property>
        )}
        <Property label={t('users.status')}>{t(profile.isActive ? 'users.active' : 'users.deactive')}</Property>
      </Properties>
    </EditPanel>
  )
})

const SettingsForm = observer(function SettingsForm({ person, onClose }: PersonProps & { onClose(): void }) {
  const { _id, profile, settings } = person
  const { busy, save } = useSave()
  // The keys are the names under which the values are sent, which is why emailStatus starts from
  // emailActive. "none" stands for nothing chosen, as a select needs a value. The password starts
  // blank and, left alone, is not sent.
  const form = useForm({
    initialValues: {
      username: person.username,
      password: '',
      confirmation: '',
      language: profile.language ?? '',
      gender: profile.gender ?? 'none',
      groupId: profile.groupId || 'none',
      isActive: profile.isActive,
      smsActive: profile.smsActive,
      emailStatus: profile.emailActive,
      callStatus: profile.callActive,
      push_notification: settings.notifications.push,
      email_notification: settings.notifications.email,
    },
  })
  // The cast gives one loose type that fits text fields, selects and switches alike. The compiler
  // therefore does not check the names: a misspelt one shows up only at run time.
  const field = form.getInputProps as (name: string) => FieldProps
  // Group, status and services are offered only when an administrator edits somebody who is not
  // one himself.
  const hasRootSettings = isRoot() && !profile.isRoot

  // EditForm hands over finish, and save takes the method's name, a function that builds its
  // arguments, and what to do with the outcome. The method depends on the role of the person
  // edited, not of the one who edits.
  const submit = (finish: () => Promise<boolean>) =>
    save(
      profile.isRoot ? 'userSettingsEdit' : 'userSettingsEditChild',
      async () => {
        // When finish resolves to false, no argument list is returned.
        if (!(await finish())) return
        // The values are read after the wait, so that they are the latest. The confirmation is
        // taken out, because it only guards against a mistyped password and is no setting.
        const { confirmation: _, ...typed } = form.getValues()
        // If only the language was changed, to "en", the arguments become { language: "en" } and
        // the id. Untouched settings stay out, so an old copy in this form cannot overwrite them.
        const touched = Object.entries(typed).filter(([name]) => form.isDirty(name))
        return [Object.fromEntries(touched) as EmployeeSettings, _id]
      },
      {
        done: 'profile.edited_profile',
        refused: marksTaken(form),
        after() {
          const username = form.getValues().username.trim()
          // Only a page whose address names the user has to move. On a page without that
          // parameter, a new username changes nothing in the address. The typed name is trimmed
          // first, so " anna " counts as "anna".
          const isMoved = route.params.username !== undefined && username !== person.username
          // EditForm asks isDirty whether something is typed, so the marks are cleared before
          // closing. The address is replaced last, so that Back does not lead to the old username.
          form.resetDirty()
          onClose()
          if (isMoved) void go(profilePath(username), { replace: true })
        },
      },
    )
  // Once a gender is known, the explicit undefined overrides the default prompt of GenderSelect,
  // and "none" is no longer offered. The confirmation field gets the password as currently typed,
  // to compare against.
  return (
    <EditForm
      name="profile_settings"
      className="settings_form"
      button={{ id: 'button_profile_settings' }}
      isInLines
      busy={busy}
      isTyped={form.isDirty}
      onSave={submit}
      onCancel={onClose}
    >
      <LanguageSelect id="userLng" label={t('profile.lng')} {...field('language')} />
      <GenderSelect
        id="userGender"
        label={t('profile.gender')}
        {...(profile.gender && { prompt: undefined })}
        {...field('gender')}
      />
      {hasRootSettings && (
        <>
          <SelectField
            id="userCategory"
            label={t('users.istifadeci_kategorisi')}
            description={form.values.groupId === 'none' && t('users.noGroupAbout')}
            prompt={{ value: 'none', label: t('users.noGroup') }}
            choices={userGroups()}
            {...field('groupId')}
          />
          <ActiveSelect id="userStatus" label={t('users.status')} {...field('isActive')} />
          <ActiveSelect ofService id="smsStatus" label={t('sms.smsService')} {...field('smsActive')} />
          <ActiveSelect ofService id="emailStatus" label={t('emailSettings.emailService')} {...field('emailStatus')} />
          <ActiveSelect ofService id="callStatus" label={t('callService')} {...field('callStatus')} />
        </>
      )}
      <UsernameField id="username" userId={_id} {...field('username')} />
      <PasswordField id="password" label={t('profile.password')} placeholder="********" {...field('password')} />
      <ConfirmationField
        id="confirmPassword"
        label={t('profile.confirmpassword')}
        placeholder="********"
        password={form.values.password}
        {...field('confirmation')}
      />
      <NotificationSwitch
        id="check"
        name="push_notification"
        label={t('profile.notification')}
        {...field('push_notification')}
      />
      <NotificationSwitch
        id="checks"
        name="email_notification"
        label={t('profile.email_notification')}
        {...field('email_notification')}
      />
    </EditForm>
  )
})

interface NotificationSwitchProps {
  id: string
  name: string
  label: string
  value: boolean
  onChange(isOn: boolean): void
}

/**
 * The form's onChange expects the boolean itself, so the event is unpacked here. The wrapper and
 * the switch share one id, which ties the label to the switch.
 */
const NotificationSwitch = ({ label, value, onChange, ...input }: NotificationSwitchProps) => (
  <Input.Wrapper id={input.id} label={label}>
    <Switch {...input} checked={value} onChange={event => onChange(event.currentTarget.checked)} />
  </Input.Wrapper>
)
