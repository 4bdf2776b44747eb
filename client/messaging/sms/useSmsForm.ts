import { whyNobody } from 'client/messaging/listDialog'
import { useReceivers } from 'client/messaging/Receivers'
import { showAlert } from 'client/platform/alerts'
import { Tenants } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { finishTyping } from 'client/ui/typing'
import { useDraft } from 'client/ui/useDraft'
import { useSteady } from 'client/ui/useSteady'
import { maySendTo } from 'model/messaging/sms'
import { type FoundReceivers, type SmsReceivers, SmsText } from 'model/messaging/smsMethods'
import { isLocalMobileNumber, phoneKey } from 'model/platform/phones'
import type { OwnerKind } from 'model/record/recordKinds'
import { useState } from 'react'
import { useSmsCost } from './useSmsCost'

interface SmsFormProps {
  kind: OwnerKind
  /** The records that it is written to. */
  ids: string[]
  /** The one whose card is open. */
  card?: string
  /** Receivers that a search has found, in place of those records. */
  found?: FoundReceivers
  onSent?(): void
}

const rules = { keyOf: phoneKey, fits: maySendTo }

/** An SMS that is being written: to the numbers of some records and others, or to all that a search finds. */
export function useSmsForm({ kind, ids, card, found, onSent }: SmsFormProps) {
  const reach = useSubscription('reach', kind, ids)
  // Until theirs are there, those of the last ones would stand there.
  const reached = reach.isChanging ? [] : reach.docs
  const receivers = useReceivers(reached.flatMap(({ phones }) => phones).filter(isLocalMobileNumber), ids, rules)
  const { all, wrong, typed, removed } = receivers
  const named: SmsReceivers = { kind, ids, typed, removed: [...removed], card }
  // A number may become a receiver with the click that sends.
  const latest = useSteady(() => named)
  const [template, setTemplate] = useState('')
  const [refusals, setRefusals] = useState(0)

  const form = useRecordForm({
    start: { text: '' },
    schema: SmsText,
    wrong: { text: () => t('sms.text_empty') },
    method: found ? 'sendSmsBulkToAll' : 'sendSmsBulk',
    nameField: 'text',
    goesOn: !!card,
    whom: JSON.stringify(found ?? ids),
    args: text => (found ? [text, found, cost?.count ?? 0] : [text, latest()]),
    done: 'sms.successfull',
    onSaved() {
      startOver()
      onSent?.()
    },
  })
  useDraft(`sms ${card ?? kind}`, form.form)
  const { text } = form.typed
  const cost = useSmsCost(text, found ?? named, refusals, found ? undefined : all.length - wrong.length)
  const balance = Tenants.findOne()?.smsSettings?.balance ?? 0

  function startOver() {
    setTemplate('')
    if (!card) receivers.reset()
  }
  const isTooMuch = !!cost && cost.count > balance
  /** What keeps it from being sent. */
  const isForNobody = cost?.people === 0 && wrong.length === 0
  const hindrance = isTooMuch ? t('sms.enough_sms') : isForNobody ? whyNobody(kind, 'phones') : undefined
  const whyNot = useSteady(() => hindrance)
  return {
    form,
    receivers,
    cost,
    balance,
    isTooMuch,
    hindrance,
    /** None of the records has a number that an SMS reaches, as far as the person may know. */
    isNobody: reach.ready && !reach.isChanging && ids.length > 0 && all.length === 0,
    template,
    setTemplate,
    reset() {
      form.empty()
      startOver()
    },
    async send() {
      await finishTyping(form.element.current!)
      const why = whyNot()
      if (why) showAlert('danger', why)
      else if (!(await form.submit(true))) setRefusals(count => count + 1)
    },
  }
}
export type OpenSmsForm = ReturnType<typeof useSmsForm>
