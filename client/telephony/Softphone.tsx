/*
 * Hosts the softphone page in a frame and keeps the list of calls that it reports. Commands go in
 * through functions on the frame's window; news comes back as window messages, which add, change
 * or remove calls by id. The first call in the list decides about the pill, the opening of the
 * panel and the question before leaving. For a number that rings, is dialled or is newly
 * displayed, the caller is fetched and given both to the page and to the call.
 */
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { SipSettings } from 'client/platform/collections'
import { call } from 'client/platform/connection'
import { dialThrough } from 'client/platform/dialler'
import { go } from 'client/platform/route'
import { language, t } from 'client/platform/texts'
import { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { getCallableNumber, numberSaid } from 'model/platform/phones'
import { recordKinds } from 'model/record/recordKinds'
import type { Caller } from 'model/staged/callers'
import type { OwnCall } from 'model/telephony/phoneMethods'
import type { UserSipSettings } from 'model/telephony/sipSettings'
import { useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { CallPill } from './CallPill'
import { colleagueOn } from './callLook'
import { HangUpIcon } from './HangUp'
import { PhoneFrame } from './PhoneFrame'
import styles from './Softphone.module.css'

/** What the page inside offers, by name: it has the same origin. */
interface SoftphonePage extends Window {
  /** Without settings it signs out. */
  init?(settings: UserSipSettings | undefined, language: string): void
  callNumber?(number: string): void
  setCallerInfo?(info: object): void
  endCall?(): void
}

/**
 * Which fields matter depends on the event: route for changeRoute, callId for whatever concerns a
 * call, number for who is on the other end.
 */
interface SoftphoneMessage {
  event?: string
  number?: string
  callId?: string
  route?: string
}

/** The softphone is a page of its own, so a call goes on whatever happens around it. */
export const Softphone = observer(function Softphone({ bar }: { bar: HTMLElement | null }) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [isOpen, setOpen] = useState(false)
  const [height, setHeight] = useState(0)
  /** The first is the one that the person is busy with; the others wait. */
  const [calls, setCalls] = useState<readonly OwnCall[]>([])
  // Undefined when there is no call, which is what the effects and the pill below test for.
  const [current] = calls
  const settings = SipSettings.findOne()
  // A function, since the frame does not exist during the first render and its window has to be
  // read when it is needed.
  const page = () => frame.current?.contentWindow as SoftphonePage | null | undefined

  // Whoever has no extension of his own gets those of colleagues alone.
  const hasExtension = settings?.identities[0]?.userId === currentUser()?._id
  // With a server or registrar missing, or an extension that is not the person's own, init gets
  // undefined and the page signs out.
  const isComplete = !!settings?.server && !!settings.sipRegistrar && hasExtension
  const signIn = () => page()?.init?.(isComplete ? settings : undefined, language.current)
  // Covers changed settings or language while the page is there. Before it has loaded there is no
  // init to call, so begin signs in once more.
  useEffect(signIn, [settings, language.current])

  // Whoever calls, or moves up, is worth a look, also for somebody who has closed the panel.
  useEffect(() => {
    // The effect depends on the joined ids: "a,b" becoming "b" opens the panel again, while a mere
    // change of state in call "a" leaves a closed panel closed.
    if (current) setOpen(true)
  }, [calls.map(({ _id }) => _id).join()])

  useEffect(
    () =>
      dialThrough(number => {
        // The handler closes over hasExtension, so the effect has to run again when that changes;
        // otherwise the first answer would stick.
        if (!hasExtension) return showAlert('danger', t('telephony.noExtension'))
        setOpen(true)
        // What we keep by its digits alone is no number to dial yet.
        page()?.callNumber?.(/^\d+$/.test(number) ? getCallableNumber(number) : number)
      }),
    [hasExtension],
  )

  useEffect(() => {
    // Works on the list as it is at that moment, so it is right even after an await. An id that
    // has left the list changes nothing.
    const change = (id: string, changesOf: (call: OwnCall) => Partial<OwnCall>) =>
      setCalls(all => all.map(one => (one._id === id ? { ...one, ...changesOf(one) } : one)))

    async function hear({ origin, source, data }: MessageEvent<SoftphoneMessage | undefined>) {
      // Other windows and scripts post messages here as well; what does not come from this frame's
      // window and origin is dropped.
      if (origin !== window.location.origin || source !== page() || !data) return
      const { event, number = '', callId = '', route } = data
      if (event === 'changeRoute' && route) void go(route)
      if (event === 'vertoHangup') setCalls(all => all.filter(({ _id }) => _id !== callId))
      // The default applies when there is no time yet, so a second vertoInCall for the same call
      // keeps the first moment of answering.
      if (event === 'vertoInCall')
        change(callId, ({ answeredAt = new Date() }) => ({ state: 'callStatusInCall', answeredAt }))
      // vertoRinging is a call coming in, vertoDoCall one going out; both append to the list, so
      // an earlier call keeps its first place.
      const isIncoming = event === 'vertoRinging'
      const state = isIncoming ? 'callStatusRingRing' : 'callStatusRinging'
      // The caller is cleared on purpose: after vertoDisplay the former caller's name must not
      // stand beside the new number until the fetch is done.
      const partner = { number: numberSaid(number) || undefined, caller: undefined }
      if (isIncoming || event === 'vertoDoCall')
        setCalls(all => [...all, { _id: callId, state, isIncoming, ...partner }])
      // The call goes on with somebody else.
      else if (event === 'vertoDisplay') change(callId, () => partner)
      else return
      // Without a number there is nobody to look up, but the call is in the list already.
      if (!number) return
      try {
        const caller = await call('get.CallingUserInfo', number)
        page()?.setCallerInfo?.(callerInfo(number, caller))
        // The number may have changed during the fetch. If the call shows another one by now, this
        // late answer leaves it as it is.
        change(callId, one => (one.number === number ? { caller } : {}))
      } catch (error) {
        // A failed lookup is no reason to disturb the call, which goes on with its number alone.
        // Any other error is thrown on.
        if (!(error instanceof CallError)) throw error
        console.warn(error)
      }
    }
    window.addEventListener('message', hear)
    return () => window.removeEventListener('message', hear)
  }, [])

  // The call would end with the page.
  useEffect(() => {
    // The effect depends on whether there is a call, not on which: the listener comes with the
    // first call and goes with the last, and a change of calls in between does not touch it.
    if (!current) return
    // Preventing the default makes the browser ask before it leaves the page.
    const ask = (event: BeforeUnloadEvent) => event.preventDefault()
    window.addEventListener('beforeunload', ask)
    return () => window.removeEventListener('beforeunload', ask)
  }, [!current])

  function begin() {
    signIn()
    // Each load brings a new document, so its body has to be observed anew. The frame takes the
    // body's height and thus grows and shrinks with its content.
    const { body } = frame.current!.contentDocument!
    const observer = new ResizeObserver(() => setHeight(body.offsetHeight))
    observer.observe(body)
  }

  return (
    <PhoneFrame
      bar={bar}
      calls={calls}
      isDialledHere
      isOpen={isOpen}
      onToggle={wanted => {
        // Drawn at once, so that the panel has its new state before the field inside is asked to
        // take the focus.
        flushSync(() => setOpen(wanted))
        page()?.document.getElementById('ext')?.focus()
      }}
      pill={
        current && (
          <CallPill
            call={current}
            onOpen={() => setOpen(true)}
            hangUp={<HangUpIcon call={current} onClick={() => page()?.endCall?.()} />}
          />
        )
      }
    >
      <iframe
        ref={frame}
        name="callFrame"
        title={t('telephony.phone')}
        className={styles.frame}
        style={{ height }}
        src="/verto/index.html"
        onLoad={begin}
      />
    </PhoneFrame>
  )
})

/** Links as the page takes them; names are text in them. */
function linkTo(path: string, name: string) {
  // Set as textContent, a name such as "A <b>" comes out of outerHTML as "A &lt;b&gt;" and cannot
  // become markup.
  const link = Object.assign(document.createElement('a'), { textContent: name })
  // The path goes into data-href, not href, so the browser itself follows nothing on a click.
  link.dataset.href = path
  return `${link.outerHTML}<br>`
}

function callerInfo(number: string, { contacts, companies, leads, isKnown }: Caller) {
  const [contact] = contacts
  const [company] = companies
  const { contact: contactKind, company: companyKind, deal } = recordKinds
  // A colleague comes before a contact, and a contact before a known customer, who has a name but
  // no path. If none fits, person is false or undefined and its spread below adds no fields.
  const person =
    colleagueOn(number) ??
    (contact && { name: contact.contactname, path: contactKind.path + contact._id }) ??
    (isKnown && { name: t('telephony.knownCustomer'), path: '' })
  return {
    number,
    leadsResult: leads,
    leadResult: leads.map(({ _id, leadname }) => linkTo(deal.path + _id, leadname)).join(''),
    ...(person && { contact: contact ?? person, contactLink: linkTo(person.path ?? '', person.name) }),
    ...(company && { company, companyLink: linkTo(companyKind.path + company._id, company.companyname) }),
  }
}
