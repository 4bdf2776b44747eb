import { setTimeout as rest } from 'node:timers/promises'
import { Inboxes } from 'backend/messaging/kinds'
import type { Backend } from 'backend/platform/backend'
import { Tenants, Users } from 'backend/platform/kinds'
import { CompanyMe, type Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import type { ImapFlow } from 'imapflow'
import type { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { canSendEmail } from 'model/accounts/userHelpers'
import type { EmailSettings } from 'model/messaging/emailSettings'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { isStandInHost } from 'model/platform/standIns'
import { isFlood, openInbox } from './mailServer'
import { type Mailbox, takeNew, takeRead } from './newEmails'

/** A server that refuses is asked less and less often, up to this; one that is not reached may be back any minute. */
const longestPause = 3_600_000
/** So many failures bring the longest pause. */
const mostFailures = 6
/** After more of them, its owner is told. */
const untold = { refused: 2, lost: 20 }
const betweenLooks = 1_000
/** A connection that has stood for so long is opened again at once; others wait for the next round. */
const stable = 60_000

interface Watch {
  settings: EmailSettings
  isOpen: boolean
  failures: number
  /** When it is tried again. */
  next: number
  end(): void
}

const watches = new WeakMap<Backend, Map<string, Watch>>()

/** Those with a real server behind them: mails for the others arrive by themselves. */
function mailboxes({ store, tenants }: Backend): Mailbox[] {
  return tenants.flatMap(tenant => {
    const people = store.table(Users, '').lookUp('profile.company', tenant)
    const owners = people.filter(user => user.profile.isActive && canSendEmail(user))
    return [store.table(Tenants, '').get(tenant)!, ...owners].flatMap(({ _id: owner, email_settings: settings }) =>
      settings && !isStandInHost(settings.imapHost) ? { owner, tenant, settings } : [],
    )
  })
}

/** Mails come in as they arrive, from every mailbox that is connected now. Ask again and again: a connection may break. */
export function watchMailboxes(backend: Backend) {
  const running = watches.get(backend) ?? new Map<string, Watch>()
  watches.set(backend, running)
  const wanted = new Map(mailboxes(backend).map(mailbox => [mailbox.owner, mailbox]))
  for (const [owner, watch] of running)
    if (!isSame(watch.settings, wanted.get(owner)?.settings)) {
      watch.end()
      running.delete(owner)
    }
  for (const mailbox of wanted.values()) {
    const before = running.get(mailbox.owner)
    if (!before || (!before.isOpen && before.next <= Date.now()))
      running.set(mailbox.owner, watch(backend, mailbox, before?.failures))
  }
}

export function stopWatching(backend: Backend) {
  for (const watch of watches.get(backend)?.values() ?? []) watch.end()
  watches.delete(backend)
}

const isRefusal = (error: unknown) =>
  (error as CallError).error === TolvanErrorReasons.hostNotAllowed ||
  isFlood(error) ||
  !!(error as { authenticationFailed?: boolean }).authenticationFailed

function watch(backend: Backend, mailbox: Mailbox, failures = 0): Watch {
  const me = new CompanyMe(backend, mailbox.tenant)
  const openedAt = Date.now()
  let inbox: ImapFlow | undefined
  const state: Watch = { settings: mailbox.settings, isOpen: true, failures, next: 0, end }
  function end() {
    state.isOpen = false
    inbox?.close()
  }
  function openAgain() {
    // Somebody may have given it up meanwhile.
    if (watches.get(backend)?.get(mailbox.owner) === state) watchMailboxes(backend)
  }
  function fail(error: unknown) {
    if (!state.isOpen) return
    if (state.failures === 0) console.error(`Mail of ${mailbox.settings.auth.user}: ${error}`)
    if (isFlood(error)) state.failures = mostFailures
    const isRefused = isRefusal(error)
    state.next = isRefused ? Date.now() + Math.min(longestPause, 60_000 * 2 ** state.failures) : 0
    state.failures++
    end()
    if (!isRefused && Date.now() - openedAt > stable) setTimeout(openAgain, 1_000).unref()
    if (state.failures > untold[isRefused ? 'refused' : 'lost'])
      onItsOwn(() => me.transaction(() => noteRefusal(me, mailbox.owner, true)))
  }
  async function run() {
    inbox = await openInbox(backend, mailbox.settings)
    if (!state.isOpen) return inbox.close()
    let [isLooking, isDue] = [false, false]
    /** However often a server says that there is more, one look finds it all. */
    const look = async () => {
      isDue = true
      if (isLooking) return
      isLooking = true
      while (isDue && state.isOpen) {
        isDue = false
        await takeNew(me, mailbox, inbox!, () => state.isOpen)
        // Several read the company's: what one of them has seen elsewhere is still an order for all others.
        if (state.isOpen && mailbox.owner !== mailbox.tenant) await takeRead(me, mailbox, inbox!)
        if (!state.isOpen) return
        state.failures = 0
        me.transaction(() => noteRefusal(me, mailbox.owner, false))
        await rest(betweenLooks, undefined, { ref: false })
      }
      isLooking = false
    }
    for (const news of ['exists', 'flags']) inbox.on(news, () => look().catch(fail))
    inbox.on('error', fail)
    inbox.on('close', () => fail('The connection was closed'))
    await look()
  }
  run().catch(fail)
  return state
}

function noteRefusal(me: Me, owner: string, isRefused: boolean) {
  if ((me.get(Inboxes, owner)?.isRefused ?? isRefused) !== isRefused) me.change(Inboxes, owner, { isRefused })
}
