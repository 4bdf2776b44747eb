/*
 * Draws the head of a profile and the form that changes its name and photo. The upload lives in
 * ProfileName, above the form that fills it, so the avatar shows a new picture while the form is
 * still open. Closing the form settles the upload: a save calls taken(), a cancel calls giveUp().
 * Names and new photo are sent in one call, whereas deleting the present photo is a call of its
 * own.
 */
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { EditableName } from 'client/record/card/EditableName'
import { EditForm } from 'client/record/card/EditPanel'
import type { FieldProps } from 'client/record/fields/field'
import { photoLink } from 'client/record/people'
import { Avatar } from 'client/ui/Avatar'
import { DeleteButton } from 'client/ui/DeleteButton'
import { Tag } from 'client/ui/TagList'
import { TimeAgo } from 'client/ui/TimeAgo'
import { useForm } from 'client/ui/useForm'
import type { Uploads } from 'client/ui/useUploads'
import { observer } from 'mobx-react-lite'
import { fullName } from 'model/accounts/userHelpers'
import type { ProfileRow } from 'model/people/peopleMethods'
import { FirstNameField, LastNameField } from './AccountFields'
import { canEditPerson } from './canEditPerson'
import { PhotoButtons } from './PhotoButtons'
import styles from './ProfileName.module.css'
import { usePhoto } from './usePhoto'

/** Photo and name at the head of the page, and what else one should know at once. */
export const ProfileName = observer(function ProfileName({ person }: { person: ProfileRow }) {
  const photo = usePhoto()
  const { profile, status } = person
  const name = fullName(person)
  // A freshly uploaded picture goes before the saved one, which makes the avatar a preview. The
  // pencil depends on canEditPerson, and the states and last login are drawn from a function that
  // EditableName calls.
  return (
    <span className={styles.person}>
      <Avatar
        id={person._id}
        name={name}
        picture={photoLink(photo.files[0]?._id ?? profile.user_photo)}
        size="portrait"
      />
      <span className={styles.about}>
        <EditableName
          name={name}
          canEdit={canEditPerson(person)}
          pencilId="edit_profile_general"
          form={close => <NameForm person={person} photo={photo} onClose={close} />}
        >
          {() => (
            <>
              <ul className={styles.states}>
                {profile.isRoot && <Tag name={t('accounts.adminstrator')} />}
                {!profile.isActive && <Tag name={t('users.deactive')} />}
              </ul>
              {status.lastLogin && (
                <span className={styles.login}>
                  {t('profile.songirisvaxti')}: <TimeAgo date={status.lastLogin.date} />
                </span>
              )}
            </>
          )}
        </EditableName>
      </span>
    </span>
  )
})

interface NameFormProps {
  person: ProfileRow
  photo: Uploads
  onClose(): void
}

const NameForm = observer(function NameForm({ person, photo, onClose }: NameFormProps) {
  const { firstname, lastname, user_photo } = person.profile
  const { busy, save } = useSave()
  const form = useForm({ initialValues: { firstname, lastname } })
  const field = form.getInputProps as (name: string) => FieldProps
  // The upload outlives this form, so closing alone would leave the unsaved picture in the avatar.
  const cancel = () => {
    photo.giveUp()
    onClose()
  }
  // The arguments are given to save() as a function because they are not known yet at the click:
  // finish() has to end first.
  const submit = (finish: () => Promise<boolean>) =>
    save(
      'userProfileEditGeneral',
      async () => {
        // Values and photo are read after this wait, so a picture that arrives during it is still
        // sent. If finish() answers false, no arguments are returned.
        if (!(await finish())) return
        const typed = form.getValues()
        // Holds the changed names alone, as spreading `false` adds nothing. If just the last name
        // was changed to 'Lin', this is { lastname: 'Lin' }; if only the photo is new, it is an
        // empty object.
        const names = {
          ...(form.isDirty('firstname') && { firstname: typed.firstname }),
          ...(form.isDirty('lastname') && { lastname: typed.lastname }),
        }
        // The order is that of the method: names, photo, person. Without a new photo its place is
        // filled with null.
        return [names, photo.files[0]?._id ?? null, person._id]
      },
      {
        done: 'profile.edited_profile',
        // Runs with the save done: the photo now belongs to the profile, so it is taken and not
        // given up before the form closes.
        after() {
          photo.taken()
          onClose()
        },
      },
    )
  // A picture is no part of the form's own values, so isTyped asks for photo.rows as well;
  // otherwise a new photo alone would not count as a change. The button to delete shows when there
  // is a saved photo and no new one in the rows, so it is clear which picture it means.
  return (
    <div className={styles.form}>
      <EditForm
        name={{ edit: 'edit_profile_general', cancel: 'cancel_edit_profile_general' }}
        className="form_user_main"
        button={{ id: 'edit_profile_general_form' }}
        busy={busy}
        isTyped={() => form.isDirty() || photo.rows.length > 0}
        onSave={submit}
        onCancel={cancel}
      >
        <FirstNameField id="firstname" {...field('firstname')} />
        <LastNameField id="lastname" {...field('lastname')} />
        <PhotoButtons
          photo={photo}
          variant="subtle"
          texts={{ upload: 'profile.uplade', capture: 'profile.capture' }}
          className={styles.photo}
        >
          {user_photo && photo.rows.length === 0 && <DeletePhoto username={person.username} photo={user_photo} />}
        </PhotoButtons>
      </EditForm>
    </div>
  )
})

/**
 * Saves by itself as soon as it is confirmed and does not touch the names typed in the form around
 * it. The id of the photo goes along with the user name, which ties the deletion to the picture
 * that was on show.
 */
const DeletePhoto = observer(function DeletePhoto({ username, photo }: { username: string; photo: string }) {
  const { save } = useSave()
  return (
    <DeleteButton
      text={t('profile.delete')}
      id="myModalDeleteImg"
      confirmId={photo}
      confirmClass="deleteProfileImg"
      title={t('contact.profile_img_delete_title')}
      onConfirm={() => save('deleteUserProfileImg', [username, photo], { done: 'profile.edited_profile' })}
    >
      {t('contact.profile_img_delete_text')}
    </DeleteButton>
  )
})
