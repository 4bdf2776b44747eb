import { CallError, lostConnection } from 'live/CallError'
import type { Methods } from 'model/api'
import { EmailMaxResendCount } from 'model/platform/codes'
import type { AnswerOf, ArgsOf } from 'model/platform/contract'
import { type Shortage, TolvanErrorReasons } from 'model/platform/errorReasons'
import { useRef, useState } from 'react'
import { showAlert, withdrawAlert } from './alerts'
import { call } from './connection'
import { numberText } from './numbers'
import { hasText, type TextKey, t, textOf } from './texts'
import { newerVersion } from './version'

interface SaveOptions<Answer> {
  /** What the alert says when it is done; left out: no alert. */
  done?: TextKey
  /** Shown in place of the reason that the back-end gave. */
  failed?: TextKey
  /** Shown when the connection breaks, in place of the advice to press again. */
  lost?: TextKey
  /** Still busy until this has ended too. */
  after?(answer: Answer): void | Promise<void>
  /** Looks at a refusal first; true when it was dealt with and needs no alert. */
  refused?(error: CallError): boolean
}

/** What a form has to do before it knows what to send. Nothing given back: it is not ready to be saved, and has said so. */
type Preparation<Args> = () => Promise<Args | undefined>

let saving = 0
/** Also while the program still does what follows from it, such as opening the new record. */
export const isSaving = () => saving > 0

/**
 * The one way in which a screen changes data: busy from the click to the answer, one call at a time, an alert on every
 * outcome. Gives back whether it was done.
 */
export function useSave() {
  const [busy, setBusy] = useState(false)
  const running = useRef(false)
  const lastRefusal = useRef('')

  async function save<Name extends keyof Methods>(
    name: Name,
    args: ArgsOf<Methods[Name]> | Preparation<ArgsOf<Methods[Name]>>,
    { done, failed, lost, after, refused }: SaveOptions<AnswerOf<Methods[Name]>> = {},
  ): Promise<boolean> {
    if (running.current) return false
    running.current = true
    saving++
    setBusy(true)
    try {
      const prepared = typeof args === 'function' ? await args() : args
      if (!prepared) return false
      const answer = await call(name, ...prepared)
      await after?.(answer)
      withdrawAlert(lastRefusal.current)
      if (done) showAlert('success', t(done))
      return true
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      const isDiskFull = error.error === TolvanErrorReasons.diskFull
      const isLost = error.error === lostConnection
      if (!isDiskFull && !isLost && refused?.(error)) return false
      const said = (isLost && lost) || (!isDiskFull && failed)
      lastRefusal.current = said ? t(said) : reasonOf(error)
      showAlert('danger', lastRefusal.current)
      return false
    } finally {
      running.current = false
      saving--
      setBusy(false)
    }
  }

  return { busy, save }
}

export const shortageText = ({ store, left, wanted }: Shortage) =>
  t('offer.shortage', { store, left: numberText(left), wanted: numberText(wanted) })

/** A refusal in the person's language: its text key where it carries one, else that something went wrong. */
export function reasonOf({ error }: CallError): string {
  if (error === lostConnection) return t('connectionLost')
  const { noObjectFound, notRootUser, accessDenied, paymentError, productExistsWithOption } = TolvanErrorReasons
  const { notValidSMTP, emailAlreadyConnected, emailResendCount } = TolvanErrorReasons
  const { code, count, max, text, names, reason, product } = error as {
    code?: string
    count?: number
    max?: number
    text?: string
    names?: string
    reason?: 0 | 1
    product?: { name: string; isGone?: true; shortage?: Shortage }
  }
  if (code === TolvanErrorReasons.invalidObject.code && max) return t('textTooLong', { max: numberText(max) })
  if (newerVersion() && (error === 'unknownMethod' || code === TolvanErrorReasons.invalidObject.code))
    return t('newVersion')
  if (error === noObjectFound) return t('recordIsGone')
  if (error === notValidSMTP) return t('emailSettings.smtpError')
  if (error === emailAlreadyConnected) return t('emailAlreadyConnected')
  if (error === emailResendCount) return t('emailResendCount', { count: EmailMaxResendCount })
  if (error === paymentError) return t('paymentLinkError')
  if (error === notRootUser || code === accessDenied.code) return t('icaze_yoxdur')
  if (code === productExistsWithOption.code) return t('productExistsWithThisOption')
  if (code === TolvanErrorReasons.categoryInUse(0).code) return t('categoryInUse', { count })
  if (code === TolvanErrorReasons.changesPast('', []).code && text) return textOf(text, { names })
  if (product) {
    const { name, isGone, shortage } = product
    if (isGone) return t('productIsGone', { name })
    const refusal = t(reason === 0 ? 'offer_service_product_is_deactive' : 'product_count_is_not_enough_alert', {
      name,
    })
    return shortage ? `${refusal}: ${shortageText(shortage)}` : refusal
  }
  const key = typeof error === 'string' ? error : code
  return key && hasText(key) ? textOf(key) : t('error')
}
