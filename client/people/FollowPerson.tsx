/*
 * Draws one button that follows a colleague or stops following him. The direction is worked out
 * from the signed-in user's `following` at each render and not kept in state, so text, icon, class
 * and method change together.
 */
import { IconUserMinus, IconUserPlus } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { SaveButton, type SaveButtonProps } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'

/** Follows a colleague, or stops following him. On one's own page and card there is none. */
export const FollowPerson = observer(function FollowPerson({
  id,
  name,
  ...button
}: Omit<SaveButtonProps, 'busy'> & { id: string; name: string }) {
  const { busy, save } = useSave()
  const user = currentUser()
  // Stands after useSave because React needs the same hooks in each render.
  if (!user || id === user._id) return null
  const follows = user.following.includes(id)
  const text = t(follows ? 'profile.abune_cix' : 'profile.abune_ol')
  const Icon = follows ? IconUserMinus : IconUserPlus
  // The caller's props are spread after `variant` and before the rest, so he can change the look
  // but not the id or the click; his className is added to the one set here.
  return (
    <SaveButton
      variant="default"
      {...button}
      id={id}
      className={`${follows ? 'unFollowThisUser' : 'followFunction'} ${button.className ?? ''}`}
      busy={busy}
      aria-label={`${text}: ${name}`}
      title={text}
      leftSection={<Icon />}
      onClick={() => save(follows ? 'unFollowThisUser' : 'followThisUser', [id])}
    >
      {text}
    </SaveButton>
  )
})
