import { Inboxes } from 'backend/messaging/kinds'
import { authorisationPage, authorised } from 'backend/platform/authorise'
import { IncomingEmails } from 'backend/platform/correspondence'
import { Tenants, Users } from 'backend/platform/kinds'
import { withinTime } from 'backend/platform/mayReach'
import type { Me } from 'backend/platform/me'
import { lasting } from 'backend/platform/portions'
import { CallError } from 'live/CallError'
import type { MailboxType } from 'model/messaging/emailMethods'
import type { EmailSettings } from 'model/messaging/emailSettings'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { fold } from 'model/platform/letters'
import { isStandInHost } from 'model/platform/standIns'
import { openInbox, openOutbox } from './mailServer'
import { removeEmail, tellRemoved } from './reading'
import { watchMailboxes } from './watching'

/** An address is one mailbox: mails would come in twice. */
function mustBeFree(me: Me, type: MailboxType, address: string) {
  const other = type === 'company' ? me.user.email_settings : me.tenant.email_settings
  if (other && fold(other.auth.user) === fold(address)) throw new CallError(TolvanErrorReasons.emailAlreadyConnected)
}

type Server = 'host' | 'imapHost'

/** Which field of its form is wrong, and where it is not the name itself, why. */
function problemAt(server: Server, error: unknown): string {
  const { code, authenticationFailed, message } = error as Error & { code?: string; authenticationFailed?: boolean }
  if (code === 'EAUTH' || authenticationFailed) return 'auth_pass'
  return /certificate/i.test(message) ? `${server} certificate` : server
}

/** Signs in on both sides, so that nobody finds out with his first mail. */
async function tryLogin(me: Me, settings: EmailSettings) {
  const { host, imapHost } = settings
  const outbox = async () => {
    const opened = await openOutbox(me.backend, settings)
    await opened.verify().finally(() => opened.close())
  }
  const inbox = async () => (await openInbox(me.backend, settings)).close()
  if (!isStandInHost(host)) await tryServer('host', outbox())
  if (!isStandInHost(imapHost)) await tryServer('imapHost', inbox())
}

async function tryServer(server: Server, login: Promise<void>) {
  function refuse(error: unknown): never {
    // Only where no answer has come in time, there is more to say.
    if (error instanceof CallError && error.error !== TolvanErrorReasons.serviceNotReached) throw error
    throw new CallError(TolvanErrorReasons.notValidSMTP, problemAt(server, error))
  }
  await withinTime(login.catch(refuse)).catch(refuse)
}

function keep(me: Me, type: MailboxType, email_settings: EmailSettings | undefined): true {
  if (type === 'company') me.change(Tenants, me.tenantId, { email_settings })
  else me.change(Users, me.id, { email_settings })
  me.afterwards(() => watchMailboxes(me.backend))
  return true
}

export async function connect(me: Me, type: MailboxType, settings: EmailSettings): Promise<true> {
  mustBeFree(me, type, settings.auth.user)
  await tryLogin(me, settings)
  return me.transaction(() => {
    // The other one may have been connected meanwhile.
    mustBeFree(me, type, settings.auth.user)
    return keep(me, type, settings)
  })
}

/** Ends it. The mails that came from it stay, unless somebody wants them gone too. */
export const disconnecting = (name: string, type: MailboxType) =>
  lasting(name, (me: Me, { deleteEmails }: { deleteEmails: boolean }) => {
    const isCompany = type === 'company'
    const { _id: owner, email_settings } = isCompany ? me.needsRoot().tenant : me.user
    const address = fold(email_settings?.auth.user ?? '')
    const emails = () =>
      me
        .entries(IncomingEmails)
        .newest({ key: owner, read: email => (fold(email.syncedAddress) === address ? email : undefined) }, 0, 1_000)
    return {
      changes() {
        const left = deleteEmails ? emails() : []
        const removals = left.map(email => () => removeEmail(me, IncomingEmails, email))
        return isCompany && left.length > 0 ? [...removals, () => tellRemoved(me, left.length)] : removals
      },
      last() {
        // Connected again, it would bring back what was deleted one by one.
        if (deleteEmails && me.get(Inboxes, owner)) me.remove(Inboxes, owner)
        return keep(me, type, undefined)
      },
    }
  })

const purposeOf = (type: MailboxType) => `mailbox ${type}`

/** Where the person allows us to use his mailbox. He comes back to the page of its settings. */
export function authoriseMailbox(me: Me, type: MailboxType, address: string): string {
  mustBeFree(me, type, address)
  return authorisationPage(me, purposeOf(type), `/emailSettings?tab=${type}`, address)
}

/** The tokens that the stand-in gives open no real mailbox, so it has the stand-in for mail servers. */
const authorisedServers = {
  host: 'smtp.authorised.example',
  port: 465,
  secure: true,
  imapHost: 'imap.authorised.example',
  imapPort: 993,
  imapSecure: true,
}

/** Gives the address of the mailbox that he has come back from. */
export async function takeAuthorised(me: Me, type: MailboxType, back: { code: string; state: string }) {
  const { account, ...tokens } = await authorised(me, purposeOf(type), back)
  me.transaction(() => {
    mustBeFree(me, type, account)
    keep(me, type, { ...authorisedServers, auth: { user: account, ...tokens } })
  })
  return account
}
