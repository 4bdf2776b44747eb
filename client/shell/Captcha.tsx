/*
 * Obtains a proof from the visitor and hands it to onSolved as a string: through the altcha widget
 * in a secure context, through a wait timed by the server elsewhere. Neither way keeps the
 * solution itself; the caller holds it. Both effects depend on onSolved, so the caller must pass a
 * function that stays the same between renders, as a state setter does. A new one on each render
 * would subscribe to the widget again or start the wait from the beginning.
 */
import 'altcha'
import 'altcha/i18n/az'
import 'altcha/i18n/ru'
import type {} from 'altcha/types/react'
import { language, t } from 'client/platform/texts'
import { useEffect, useRef, useState } from 'react'
import styles from './AccountForm.module.css'
import { CountingText } from './CountingText'

interface CaptchaProps {
  onSolved(solution: string): void
}

/** The browser proves some work; where it offers no cryptography, some waiting stands in. */
export function Captcha({ onSolved }: CaptchaProps) {
  return (
    <div className="captcha">
      {window.isSecureContext ? <Work onSolved={onSolved} /> : <Wait onSolved={onSolved} />}
    </div>
  )
}

function Work({ onSolved }: CaptchaProps) {
  const widget = useRef<HTMLElement>(null)
  useEffect(() => {
    const element = widget.current
    const follow = (event: Event) => {
      const { state, payload } = (event as CustomEvent<{ state: string; payload?: string }>).detail
      // Any state but 'verified' reports an empty string, so a solution handed over earlier is
      // taken back when the widget leaves that state.
      onSolved(state === 'verified' ? (payload ?? '') : '')
    }
    element?.addEventListener('statechange', follow)
    return () => element?.removeEventListener('statechange', follow)
  }, [onSolved])
  return (
    <altcha-widget
      ref={widget}
      className={styles.work}
      challenge="/captcha"
      language={language.current}
      configuration={JSON.stringify({ hideFooter: true, hideLogo: true })}
    />
  )
}

function Wait({ onSolved }: CaptchaProps) {
  const [seconds, setSeconds] = useState<number>()
  useEffect(() => {
    const stop = new AbortController()
    let timer: ReturnType<typeof setInterval> | undefined
    const ask = () =>
      fetch('/captcha/wait', { signal: stop.signal })
        .then(answer => answer.json())
        .then(({ seconds: wait, ticket }: { seconds: number; ticket?: string }) => {
          // The end is kept as a clock time and the rest is computed from it at each tick, so late
          // or throttled ticks do not lengthen the wait. With a wait of 5 and 1.2 seconds gone,
          // ceil(3.8) shows 4.
          const until = Date.now() + wait * 1000
          timer = setInterval(() => {
            const left = Math.ceil((until - Date.now()) / 1000)
            if (left > 0) return setSeconds(left)
            // Has to stop before ask() runs again: that stores a new timer in the same variable,
            // and the old one would go on asking every 250 ms.
            clearInterval(timer)
            // Too many others wait behind the same address.
            if (!ticket) return void ask()
            setSeconds(0)
            onSolved(ticket)
          }, 250)
        })
        .catch(() => {})
    void ask()
    // Ends whichever phase is running: the abort drops a pending request, whose rejection lands in
    // the empty catch, and clearInterval stops a countdown.
    return () => {
      stop.abort()
      clearInterval(timer)
    }
  }, [onSolved])
  return (
    <p role="status">
      {seconds === 0 ? '✓' : <CountingText text={t('captchaWait', { count: seconds ?? 0 })} number={seconds ?? 0} />}
    </p>
  )
}
