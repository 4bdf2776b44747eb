/*
 * Draws the page for a new account and sends what is entered to the method addNewUser. One record
 * form holds the typed values, while the photo is kept apart in an Uploads of its own and joins
 * them through `means`. Account fields stand in one column, photo and settings in the other, and
 * the fields of both take their props from that one form. After a save the photo is handed over
 * and the page moves on to the list of users.
 */
import { currentUser, isRoot } from 'client/platform/account'
import { useSubscription } from 'client/platform/connection'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { AddPage } from 'client/record/add/AddPage'
import { Form } from 'client/record/add/Form'
import { markedField, useRecordForm } from 'client/record/add/useRecordForm'
import { NoneYet } from 'client/record/fields/NoneYet'
import { photoLink } from 'client/record/people'
import { RootOnly } from 'client/record/settings/RootOnly'
import { Avatar } from 'client/ui/Avatar'
import columns from 'client/ui/columns.module.css'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { Panel } from 'client/ui/Panel'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { NewEmployee } from 'model/people/account'
import {
  ConfirmationField,
  EmailField,
  FirstNameField,
  LastNameField,
  PasswordField,
  PhoneField,
  takenField,
  UsernameField,
} from './AccountFields'
import styles from './EmployeeAdd.module.css'
import { PhotoButtons } from './PhotoButtons'
import { ActiveSelect, GenderSelect, LanguageSelect, userGroups } from './selects'
import { usePhoto } from './usePhoto'

/** An administrator makes the account of a new colleague. */
export const EmployeeAdd = observer(function EmployeeAdd() {
  // The right is asked here, before EmployeeForm is mounted, so nobody else starts its
  // subscription or its upload hook. Keeping those hooks in a component of their own also lets
  // this one choose without calling hooks conditionally.
  return isRoot() ? <EmployeeForm /> : <RootOnly />
})

const EmployeeForm = observer(function EmployeeForm() {
  // `ready` tells groups that are still loading from groups that do not exist. Without it the hint
  // about missing groups would show for a moment on each visit.
  const { ready } = useSubscription('user_group_settings')
  const photo = usePhoto()
  // groupId starts as 'none', the same value as the prompt of its select, so the prompt stands
  // there until a group is picked. The language starts as that of the administrator himself, and
  // as 'az' where his profile gives none. The account and its three services start switched on.
  const form = useRecordForm({
    start: {
      firstname: '',
      lastname: '',
      username: '',
      email: '',
      mobile: '',
      password: '',
      confirmation: '',
      groupId: 'none',
      gender: 'none',
      language: currentUser()?.profile.language ?? 'az',
      isActive: true,
      smsActive: true,
      emailActive: true,
      callActive: true,
    },
    schema: NewEmployee,
    // The photo is no typed field, so its id is added here, read at the moment of the call. With
    // an uploaded file whose _id is 'p1' the result holds user_photo: 'p1'; without a file it is
    // undefined and the account is made without a photo.
    means: typed => ({ ...typed, user_photo: photo.files[0]?._id }),
    labels: {
      groupId: 'users.istifadeci_kategorisi',
      gender: 'accounts.gender',
      password: 'accounts.passwordKadr',
    },
    method: 'addNewUser',
    nameField: 'username',
    // The list holds the arguments of the method, and the whole employee is a single one of them.
    args: employee => [employee],
    done: 'users.kadr_elave',
    refused: takenField,
    // taken() marks the photo as belonging to the saved account, the opposite of giveUp() in
    // ProfileName. It comes before go() because the move takes this page away. Nothing waits for
    // the move, hence `void`.
    onSaved() {
      photo.taken()
      void go('/users')
    },
  })
  // Serves the selects of the settings panel; the account fields use form.field directly. Both
  // ways lead to the same form, so a name must be one of the keys in `start`.
  const field = (name: string) => markedField(form, name)
  // Read during rendering, so the avatar follows the typing: 'Ada' and 'Lin' give it the name 'Ada
  // Lin'. The confirmation field gets the current password in the same way, and so hears of a
  // later change to it.
  const { firstname, lastname, password } = form.typed
  const noGroup = (
    <NoneYet
      text={t('users.noGroupYet')}
      first={{ to: '/usersgroupadd', label: t('settings.users_group_add_title') }}
    />
  )
  // Two details depend on how props are written. The group select spreads its hint after
  // field('groupId'), so that `error` replaces the one from the form; when groups exist, a spread
  // `false` adds nothing. data-busy becomes undefined rather than false, since React would write
  // the attribute out as "false" and a style that asks for its presence would still match.
  return (
    <AddPage
      title={t('users.yeni_istifadeci_yaratmaq')}
      form={form}
      buttonClass="submit_form"
      continues={false}
      onAdd={() => form.submit()}
    >
      <Form form={form} className="add_new_user">
        <div className={columns.columns}>
          <div className={columns.column}>
            <Panel title={t('users.account')}>
              <FieldGrid>
                <FirstNameField id="firstname" {...form.field('firstname')} />
                <LastNameField id="lastname" {...form.field('lastname')} />
                <WideField>
                  <UsernameField id="username" {...form.field('username')} />
                </WideField>
                <WideField>
                  <EmailField id="email" {...form.field('email')} />
                </WideField>
                <WideField>
                  <PhoneField id="mobile" {...form.field('mobile')} />
                </WideField>
                <PasswordField id="password" required {...form.field('password')} />
                <ConfirmationField id="confirmPassword" required password={password} {...form.field('confirmation')} />
              </FieldGrid>
            </Panel>
          </div>
          <div className={columns.column}>
            <Panel title={t('users.choosePhoto')}>
              <div className={styles.photo}>
                <span className={styles.picture} data-busy={photo.busy || undefined}>
                  <Avatar
                    id=""
                    name={`${firstname} ${lastname}`}
                    picture={photoLink(photo.files[0]?._id)}
                    size="large"
                  />
                </span>
                <PhotoButtons
                  photo={photo}
                  texts={{ upload: 'users.yukle', capture: 'users.cek' }}
                  className={styles.buttons}
                >
                  <p className={styles.hint}>{t('users.photoAbout')}</p>
                </PhotoButtons>
              </div>
            </Panel>
            <Panel title={t('profile.settings')}>
              <FieldGrid>
                <SelectField
                  id="userCategory"
                  label={t('users.istifadeci_kategorisi')}
                  required
                  prompt={{ value: 'none', label: t('users.istifadeci_kategorisi') }}
                  choices={userGroups()}
                  {...field('groupId')}
                  {...(ready && userGroups().length === 0 && { error: noGroup })}
                />
                <ActiveSelect id="userStatus" label={t('users.status')} {...field('isActive')} />
                <GenderSelect id="userGender" required {...field('gender')} />
                <LanguageSelect id="userLng" {...field('language')} />
                <ActiveSelect ofService id="smsStatus" label={t('sms.smsService')} {...field('smsActive')} />
                <ActiveSelect
                  ofService
                  id="emailStatus"
                  label={t('emailSettings.emailService')}
                  {...field('emailActive')}
                />
                <ActiveSelect ofService id="callStatus" label={t('callService')} {...field('callActive')} />
              </FieldGrid>
            </Panel>
          </div>
        </div>
      </Form>
    </AddPage>
  )
})
