/*
 * Takes an e-mail address, sends it with the forgotPassword call and goes on to the login page.
 * The address is trimmed and put in lower case on each render, so the check and the call use the
 * same value while the field keeps what was typed. A refusal becomes a text key through reasonOf;
 * `problem` holds the key shown at the field until somebody types.
 */
import { maySend, showAlert } from 'client/platform/alerts'
import { go } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { SaveButton } from 'client/ui/SaveButton'
import type { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { useState } from 'react'
import { Link } from 'react-router'
import { AccountField, AccountForm } from './AccountForm'
import { SupportLine } from './SupportLine'

/**
 * Compares the whole message, code in brackets included, so any other wording falls through to the
 * later cases of reasonOf.
 */
const isUnknown = (error: CallError) => error.message === 'User not found [403]'

function reasonOf(error: CallError): TextKey {
  if (isUnknown(error)) return 'accounts.userNotFaunt'
  return error.error === TolvanErrorReasons.serviceNotReached ? 'accounts.emailNotSent' : 'accounts.sehfBasverdi'
}

export const ForgotPassword = observer(function ForgotPassword() {
  const [typed, setTyped] = useState('')
  const [problem, setProblem] = useState<TextKey>()
  const { busy, save } = useSave()
  const email = typed.trim().toLowerCase()

  async function submit() {
    // Passing undefined clears the mark of an earlier try. An input of spaces alone trims to '',
    // which marks the field and gives maySend a false condition.
    setProblem(email === '' ? 'accounts.emptyEmail' : undefined)
    if (!maySend(email !== '', t('accounts.emptyEmail'))) return
    await save('forgotPassword', [{ email }], {
      after: () => go('/login'),
      done: 'accounts.elektron_unvana_gonderildi',
      failed: 'accounts.noConnection',
      refused(error) {
        // Only an unknown user marks the field; other refusals appear in the alert alone.
        if (isUnknown(error)) setProblem('accounts.userNotFaunt')
        showAlert('danger', t(reasonOf(error)))
        return true
      },
    })
  }

  return (
    <AccountForm
      title={t('accounts.sifreniunutmusuz')}
      about={t('accounts.sifreniburadayenile')}
      className="ForgotPasswordForm"
      onSubmit={submit}
      links={
        <>
          <Link to="/login">{t('accounts.login1')}</Link>
          <SupportLine />
        </>
      }
    >
      <AccountField
        id="forgotPasswordEmail"
        type="email"
        label={t('accounts.email')}
        autoComplete="email"
        autoFocus
        value={typed}
        isWrong={problem !== undefined}
        problem={problem && t(problem)}
        onChange={value => {
          setTyped(value)
          setProblem(undefined)
        }}
      />
      <SaveButton id="submit_form" type="submit" size="md" busy={busy}>
        {t('accounts.send')}
      </SaveButton>
    </AccountForm>
  )
})
