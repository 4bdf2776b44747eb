/*
 * Signs a person in with user name and password, and with a captcha once the server has asked for
 * one. submit checks both fields, then save runs passCaptcha to prepare the arguments of the login
 * call. A success goes to signedIn; a refusal becomes a text at the password field and an alert,
 * apart from the cases of too many sign-ins and of a captcha that did not pass. Once asked for,
 * the captcha stays for as long as this page is mounted.
 */
import { showAlert } from 'client/platform/alerts'
import { call, reachNow } from 'client/platform/connection'
import { isPhoneApp } from 'client/platform/device'
import { lazy } from 'client/platform/lazy'
import { login, signedIn } from 'client/platform/login'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { required } from 'client/ui/required'
import { SaveButton } from 'client/ui/SaveButton'
import { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { contactAdmin } from 'model/platform/passwords'
import { useEffect, useState } from 'react'
import { Link } from 'react-router'
import { AccountField, AccountForm } from './AccountForm'
import { loadFrame } from './frame'
import { SupportLine } from './SupportLine'

/** Said to whoever is sent here in the middle of his work. */
const endings: Record<string, TextKey> = {
  passwordChanged: 'accounts.passwordChanged',
  accountClosed: 'accounts.accountClosed',
}

/**
 * Imported on demand, so the altcha widget and its texts do not weigh on a login that needs no
 * captcha.
 */
const Captcha = lazy(() => import('./Captcha'), 'Captcha')

export const Login = observer(function Login() {
  const [user, setUser] = useState('')
  const [password, setPassword] = useState('')
  // An empty field is reported only after somebody typed in it or tried to submit, so the form
  // does not open with complaints.
  const [checked, setChecked] = useState({ user: false, password: false })
  /** Why the last try was refused, until somebody types. */
  const [refusal, setRefusal] = useState<TextKey>()
  const { busy, save } = useSave()
  const [needsCaptcha, setNeedsCaptcha] = useState(false)
  const [solution, setSolution] = useState('')
  const [captchaRound, setCaptchaRound] = useState(0)
  // This one flag governs both the drawing of the captcha and the check in passCaptcha. The two
  // must agree: a check without a widget could never get a solution.
  const withCaptcha = needsCaptcha && !isPhoneApp()
  const lacksUser = user.trim() === ''
  const lacksPassword = password === ''
  // A reason without an entry in the table gives undefined, and the form then has no text under
  // its title.
  const ending = endings[login.endedBy ?? '']

  // The working frame and the first page are fetched while the person types.
  useEffect(() => void loadFrame().then(({ loadPage }) => loadPage('/')), [])

  async function submit() {
    // Makes the problems of untouched fields visible on the next render. The check below does not
    // wait for that: it uses lacksUser and lacksPassword, derived in the current render.
    setChecked({ user: true, password: true })
    setRefusal(undefined)
    if (lacksUser || lacksPassword) return
    // Gets a function where other forms give the arguments themselves, so the captcha check is
    // part of the saving. The CallError thrown there arrives in `refused` with 'captcha' as its
    // error.
    await save('login', passCaptcha, {
      after(answer) {
        signedIn(answer)
        showAlert('success', () => t('accounts.daxil_oldunuz'))
      },
      failed: 'accounts.noConnection',
      refused({ error, reason }) {
        // So many sign in right now that not everybody gets a turn.
        if (error === 429) return false
        // Whoever has to wait reads for how long, and the password was not looked at.
        if (error === 'captcha') {
          if (window.isSecureContext) showAlert('danger', t('accounts.zapolniteli_polya_korrektno'))
          return true
        }
        // Shows only on the next render. `withCaptcha` in the next line still has the old value,
        // so the refusal that first brings up the captcha says 'accounts.noLogin', and only a
        // later one uses the other text.
        if (reason === contactAdmin) setNeedsCaptcha(true)
        const key = withCaptcha ? 'accounts.zapolniteli_polya_korrektno' : 'accounts.noLogin'
        setRefusal(key)
        showAlert('danger', t(key))
        return true
      },
    })
    // Each solution counts once, so the next try needs a new one. One that is on its way goes on.
    if (!solution) return
    // Emptied so that the next submit cannot send the spent solution. The new key, say 1 after 0,
    // makes React drop the old Captcha and mount another, whose work or wait begins anew.
    setSolution('')
    setCaptchaRound(round => round + 1)
  }

  // The order counts: the captcha is verified before the arguments are returned, so a failed one
  // ends the try before the password is sent.
  async function passCaptcha(): Promise<[user: string, password: string]> {
    await reachNow()
    if (withCaptcha && !(await call('verifyCaptureResult', solution)).success) throw new CallError('captcha')
    // The user name is trimmed just as in the check for an empty one. The password goes as typed,
    // as spaces may belong to it, and spaces alone count as filled in.
    return [user.trim(), password]
  }

  return (
    <AccountForm
      title={t('accounts.login')}
      about={ending && t(ending)}
      className="login_form"
      onSubmit={submit}
      links={
        <>
          <Link to="/forgotpassword">{t('accounts.forgotpassword')}</Link>
          <SupportLine />
        </>
      }
    >
      <AccountField
        id="user"
        name="user"
        label={t('accounts.email_name')}
        autoComplete="username"
        autoCapitalize="none"
        autoFocus
        value={user}
        isWrong={checked.user && lacksUser}
        problem={checked.user && lacksUser ? required(t('accounts.email_name')) : undefined}
        onChange={value => {
          // The refusal is shown at the password field but concerns the pair, so typing in either
          // field clears it.
          setUser(value)
          setRefusal(undefined)
          setChecked(fields => ({ ...fields, user: true }))
        }}
      />
      <AccountField
        id="password"
        name="password"
        type="password"
        label={t('accounts.password')}
        autoComplete="current-password"
        value={password}
        isWrong={checked.password && lacksPassword}
        problem={checked.password && lacksPassword ? required(t('accounts.password')) : refusal && t(refusal)}
        onChange={value => {
          setPassword(value)
          setRefusal(undefined)
          setChecked(fields => ({ ...fields, password: true }))
        }}
      />
      {withCaptcha && <Captcha key={captchaRound} onSolved={setSolution} />}
      <SaveButton id="submit_form" type="submit" size="md" busy={busy}>
        {t('accounts.login')}
      </SaveButton>
    </AccountForm>
  )
})
