/*
 * Sets a new password with the token from the address. Length and equality are derived from the
 * two fields on each render, and a problem is shown at a field once somebody typed there or tried
 * to submit. submit sends token and password only when both conditions hold; after that a person
 * signed in here is signed out, and anybody else goes to the login page. A refusal because of an
 * expired token brings up the link for requesting another mail.
 */
import { logout } from 'client/activity/push'
import { maySend, showAlert } from 'client/platform/alerts'
import { login } from 'client/platform/login'
import { go } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { isTooShort } from 'model/platform/passwords'
import { useState } from 'react'
import { Link, useParams } from 'react-router'
import { AccountField, AccountForm } from './AccountForm'

/** Where the link of the recovery mail leads. */
export const ResetPassword = observer(function ResetPassword() {
  // The default makes the token a plain string, as useParams allows for a parameter that is not
  // there.
  const { token = '' } = useParams()
  const [password, setPassword] = useState('')
  const [confirmation, setConfirmation] = useState('')
  const [checked, setChecked] = useState({ password: false, confirmation: false })
  const [isOver, setOver] = useState(false)
  const { busy, save } = useSave()
  const isShort = isTooShort(password)
  // Compared as a whole on each render: with "abcdef" above, a confirmation of "abc" counts as
  // different until its last letter is typed. An empty confirmation differs from any password too,
  // so a field left out stops the submit.
  const differs = confirmation !== password

  async function submit() {
    // Marks both fields, so that the problem of one nobody has touched becomes visible as well.
    setChecked({ password: true, confirmation: true })
    if (!maySend(!isShort && !differs, t('accounts.zapolniteli_polya_korrektno'))) return
    await save('resetPassword', [token, password], {
      // Whoever else is signed in here would be taken for the one whose password it is.
      after: () => (login.userId ? void logout() : go('/login')),
      done: 'accounts.resetPasswordSuccess',
      failed: 'accounts.noConnection',
      refused({ reason }) {
        // This constant hides the state of the same name on purpose of timing: setOver shows only
        // on the next render, while the alert needs the answer now. Any other reason sets the
        // state back to false and takes the link away again.
        const isOver = reason === 'Token expired'
        setOver(isOver)
        showAlert('danger', t(isOver ? 'accounts.resetPassword' : 'accounts.sehfBasverdi'))
        return true
      },
    })
  }

  return (
    <AccountForm
      title={t('accounts.sifreniunutmusuz')}
      className="reset-password"
      onSubmit={submit}
      links={
        <>
          {/* A new link comes from there. */}
          {isOver && <Link to="/forgotpassword">{t('accounts.forgotpassword')}</Link>}
          <Link to="/login">{t('accounts.login1')}</Link>
        </>
      }
    >
      <AccountField
        id="password"
        name="password"
        type="password"
        label={t('accounts.new_password')}
        autoComplete="new-password"
        autoFocus
        value={password}
        isWrong={checked.password && isShort}
        problem={checked.password && isShort ? t('accounts.sifrele_qisadir') : undefined}
        onChange={value => {
          // Marks only this field. A confirmation typed earlier is still compared anew at once,
          // because `differs` is derived and not stored, so changing the password can bring up the
          // problem at the other field.
          setPassword(value)
          setChecked(fields => ({ ...fields, password: true }))
        }}
      />
      <AccountField
        id="resetPassword"
        name="confirmPassword"
        type="password"
        label={t('accounts.confirmpassword')}
        autoComplete="new-password"
        value={confirmation}
        isWrong={checked.confirmation && differs}
        problem={checked.confirmation && differs ? t('accounts.sifreler_uygun_deil') : undefined}
        onChange={value => {
          setConfirmation(value)
          setChecked(fields => ({ ...fields, confirmation: true }))
        }}
      />
      <SaveButton id="submit_form" type="submit" size="md" busy={busy}>
        {t('accounts.save')}
      </SaveButton>
    </AccountForm>
  )
})
