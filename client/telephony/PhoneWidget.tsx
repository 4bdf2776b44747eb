/*
 * Follows the person's calls, the queues and the state of the exchange, shows them in the floating
 * panel and starts new calls. The first call of the list is the current one, and the others wait.
 * The pad and the numbers pressed elsewhere in the client both go through dial, which checks the
 * number, shows it, saves and remembers it as called. Any change in the calls opens the panel
 * again on its phone pane.
 */
import { IconHeadset, IconPhone } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { SipSettings } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { dialThrough } from 'client/platform/dialler'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { Hint } from 'client/ui/Hint'
import { Tabs } from 'client/ui/Tabs'
import { observer } from 'mobx-react-lite'
import { samePhone, shownNumber } from 'model/platform/phones'
import { numberToDial } from 'model/telephony/numberToDial'
import { exchangeErrorKey } from 'model/telephony/telephony'
import { useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { CallPill } from './CallPill'
import { Calls } from './CurrentCall'
import { DialPad } from './DialPad'
import { ExchangeError } from './ExchangeError'
import { HangUp } from './HangUp'
import { PhoneFrame } from './PhoneFrame'
import { Queues } from './Queues'

type Pane = 'phone' | 'queues'

/** For exchanges with phones of their own: what happens on the person's extension, and what he can do about it. */
export const PhoneWidget = observer(function PhoneWidget({ bar }: { bar: HTMLElement | null }) {
  const calls = useSubscription('ownCalls').docs
  // An empty list leaves current undefined and waiting empty; then the pad is drawn instead of the
  // calls.
  const [current, ...waiting] = calls
  const queues = useSubscription('callQueues').docs
  // Undefined until the document is there. The refusal further down asks for an explicit false, so
  // a state not yet known blocks nobody.
  const result = useSubscription('companyAmiConnection').docs[0]?.connectionResult
  const [isOpen, setOpen] = useState(false)
  const [pane, setPane] = useState<Pane>('phone')
  // Kept here and not in the pad, which is taken away during a call and would lose the number.
  const [typed, setTyped] = useState('')
  // The number last dialled with success. While it equals the typed one, the pad selects it whole
  // when it is drawn; at the start both are empty and there is nothing to select.
  const [called, setCalled] = useState('')
  /** The number that he calls from this window, until he is through. */
  const [dialled, setDialled] = useState('')
  const field = useRef<HTMLInputElement>(null)
  const { busy, save } = useSave()

  // Whatever is new about a call is worth a look, also for somebody who has closed the panel.
  useEffect(() => {
    // With no call left, nothing counts as dialled here any more; otherwise a later call with the
    // same number could pass for one begun in this window. The effect depends on a text of ids and
    // states, so a new, ended or changed call triggers it, but new details of the caller do not.
    if (!current) return setDialled('')
    setOpen(true)
    setPane('phone')
  }, [calls.map(({ _id, state }) => `${_id} ${state}`).join()])

  async function dial(text: string) {
    // The checks run from the number to the situation: a text that gives no number is refused
    // first, whatever else is going on.
    if (!numberToDial(text)) return showAlert('danger', t('sms.wrong_number'))
    // Whoever presses the number of this call once more would read that he has to end it.
    if (calls.some(({ number }) => samePhone(number, text))) return setOpen(true)
    // Reached only with a number that none of the present calls has, so this would be a second
    // call beside the current one.
    if (current) return showAlert('danger', t('telephony.inCall'))
    // Silent, as an earlier save is still under way, for instance after a double press.
    if (busy) return
    // An exchange names numbers by their digits alone.
    const shown = /^\d+$/.test(text) ? shownNumber(text) : text
    setTyped(shown)
    // Set before the save is awaited, because the call can appear in the subscription before the
    // answer does. PhoneFrame needs to know by then that it was begun here, or it would hold back
    // early clicks.
    setDialled(text)
    // After a failed save the typed number stays for another try, but it is neither kept as called
    // nor as dialled here.
    if (!(await save('phone.dial', [text]))) return setDialled('')
    setCalled(shown)
    setOpen(true)
  }
  const latest = useRef(dial)
  // dialThrough is registered once, on mount, and would otherwise keep the dial of the first
  // render with its old calls and busy. Through the ref it reaches the newest one.
  latest.current = dial
  useEffect(() => dialThrough(number => void latest.current(number)), [])

  const settings = SipSettings.findOne()
  const hasExtension = settings?.identities[0]?.userId === currentUser()?._id
  const isDialled = settings?.provider !== 'sip1'
  const problem = exchangeErrorKey(result)
  // The first reason that applies is the one shown. With the provider sip1 and no extension, the
  // person reads that he has to dial on the phone and not that the extension is missing.
  const refusals: [isRefused: boolean, text: TextKey][] = [
    [!isDialled, 'telephony.dialOnPhone'],
    [!hasExtension, 'telephony.noExtension'],
    [result?.success === false, 'telephony.notConnected'],
  ]
  const refusal = refusals.find(([isRefused]) => isRefused)?.[1]
  // Three queues with 2, 0 and 3 callers give 5. For the tab a sum of 0 becomes undefined, so it
  // gets no count.
  const inQueues = queues.reduce((sum, { callers }) => sum + callers.length, 0)
  return (
    <PhoneFrame
      bar={bar}
      calls={calls}
      isDialledHere={samePhone(current?.number, dialled)}
      isOpen={isOpen}
      pane={pane}
      onToggle={wanted => {
        // The panel has to be drawn open before its field can take the focus, and React would
        // otherwise put off the update until the handler is through. During a call or on the
        // queues pane there is no field, and the focus stays where it is.
        flushSync(() => setOpen(wanted))
        field.current?.focus()
      }}
      hasClose
      waitingCount={inQueues}
      pill={
        current && (
          <CallPill call={current} onOpen={() => setOpen(true)} hangUp={<HangUp call={current} isIconOnly />} />
        )
      }
    >
      <Tabs<Pane>
        value={pane}
        onChange={setPane}
        tabs={[
          {
            value: 'phone',
            id: 'phoneChoose',
            label: t('telephony.phone'),
            icon: <IconPhone aria-hidden />,
          },
          {
            value: 'queues',
            id: 'queueChoose',
            label: t('callsInQueue'),
            count: inQueues || undefined,
            isNew: true,
            icon: <IconHeadset aria-hidden />,
          },
        ]}
      >
        {problem && <ExchangeError text={problem} />}
        {pane === 'queues' ? (
          <Queues queues={queues} />
        ) : current ? (
          <Calls current={current} waiting={waiting} />
        ) : (
          <>
            {!isDialled && <Hint>{t('telephony.dialOnPhone')}</Hint>}
            <DialPad
              field={field}
              typed={typed}
              isLast={typed === called}
              onType={setTyped}
              onDial={() => dial(typed)}
              busy={busy}
              refusal={refusal}
            />
          </>
        )}
      </Tabs>
    </PhoneFrame>
  )
})
