import { UnstyledButton } from '@mantine/core'
import { IconPhoneCall } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { SipSettings } from 'client/platform/collections'
import { call } from 'client/platform/connection'
import { dialThrough } from 'client/platform/dialler'
import { go } from 'client/platform/route'
import { language, t } from 'client/platform/texts'
import { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { numberSaid } from 'model/platform/phones'
import { recordKinds } from 'model/record/recordKinds'
import type { Caller } from 'model/staged/callers'
import type { UserSipSettings } from 'model/telephony/sipSettings'
import { useEffect, useRef, useState } from 'react'
import styles from './CallPill.module.css'
import { numberName } from './callLook'
import { PhoneFrame } from './PhoneFrame'
import frameStyles from './Softphone.module.css'

/** What the page inside offers, by name: it has the same origin. */
interface SoftphonePage extends Window {
  init?(settings: UserSipSettings, language: string): void
  callNumber?(number: string): void
  setCallerInfo?(info: object): void
}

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
  const [running, setRunning] = useState<{ callId?: string; name: string }>()
  const settings = SipSettings.findOne()
  const page = () => frame.current?.contentWindow as SoftphonePage | null | undefined

  // Whoever has no extension of his own gets those of colleagues alone.
  const hasExtension = settings?.identities[0]?.userId === currentUser()?._id
  const isComplete = !!settings?.server && !!settings.sipRegistrar && hasExtension
  const signIn = () => isComplete && page()?.init?.(settings, language.current)
  useEffect(() => void signIn(), [settings, language.current])

  useEffect(
    () =>
      dialThrough(number => {
        setOpen(true)
        page()?.callNumber?.(number)
      }),
    [],
  )

  useEffect(() => {
    async function hear({ origin, source, data }: MessageEvent<SoftphoneMessage | undefined>) {
      if (origin !== window.location.origin || source !== page() || !data) return
      const { event, number = '', callId, route } = data
      if (event === 'changeRoute' && route) void go(route)
      if (event === 'vertoHangup') setRunning(one => (one?.callId === callId ? undefined : one))
      const name = numberName(numberSaid(number))
      if (event === 'vertoDoCall') setRunning({ callId, name })
      else if (event === 'vertoRinging') {
        setOpen(true)
        setRunning(one => one ?? { callId, name })
      } else return
      if (!number) return
      try {
        const caller = await call('get.CallingUserInfo', number)
        page()?.setCallerInfo?.(callerInfo(number, caller))
        const owner = caller.contacts[0]?.contactname ?? caller.companies[0]?.companyname
        if (owner) setRunning(one => (one?.callId === callId ? { callId, name: owner } : one))
      } catch (error) {
        if (!(error instanceof CallError)) throw error
        console.warn(error)
      }
    }
    window.addEventListener('message', hear)
    return () => window.removeEventListener('message', hear)
  }, [])

  // The call would end with the page.
  useEffect(() => {
    if (!running) return
    const ask = (event: BeforeUnloadEvent) => event.preventDefault()
    window.addEventListener('beforeunload', ask)
    return () => window.removeEventListener('beforeunload', ask)
  }, [!!running])

  function begin() {
    signIn()
    const { body } = frame.current!.contentDocument!
    const observer = new ResizeObserver(() => setHeight(body.offsetHeight))
    observer.observe(body)
  }

  return (
    <PhoneFrame
      bar={bar}
      isOpen={isOpen}
      onToggle={setOpen}
      pill={
        running && (
          <div className={`${styles.pill} ${styles.on}`}>
            <UnstyledButton className={styles.about} onClick={() => setOpen(true)}>
              <IconPhoneCall aria-hidden />
              <span className={styles.name}>{running.name}</span>
            </UnstyledButton>
          </div>
        )
      }
    >
      <iframe
        ref={frame}
        name="callFrame"
        title={t('telephony.phone')}
        className={frameStyles.frame}
        style={{ height }}
        src="/verto/index.html"
        onLoad={begin}
      />
    </PhoneFrame>
  )
})

/** Links as the page takes them; names are text in them. */
function linkTo(path: string, name: string) {
  const link = Object.assign(document.createElement('a'), { textContent: name })
  link.dataset.href = path
  return `${link.outerHTML}<br>`
}

function callerInfo(number: string, { contacts, companies, leads }: Caller) {
  const [contact] = contacts
  const [company] = companies
  return {
    number,
    leadsResult: leads,
    leadResult: leads.map(({ _id, leadname }) => linkTo(recordKinds.deal.path + _id, leadname)).join(''),
    ...(contact && { contact, contactLink: linkTo(recordKinds.contact.path + contact._id, contact.contactname) }),
    ...(company && { company, companyLink: linkTo(recordKinds.company.path + company._id, company.companyname) }),
  }
}
