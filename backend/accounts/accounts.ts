import { emailGatewayOf } from 'backend/messaging/email/gateway'
import { answers, atMostOne, feeds, slow } from 'backend/platform/answers'
import { Attempts } from 'backend/platform/attempts'
import type { Backend } from 'backend/platform/backend'
import { emailWithLink } from 'backend/platform/email'
import { type LoginRecord, Logins, type PlayerIds, UserGroups, Users } from 'backend/platform/kinds'
import { isExpired, lastUse, linkMark } from 'backend/platform/logins'
import { Me } from 'backend/platform/me'
import { forgetAddress, pushKeys } from 'backend/platform/push'
import { hashPassword, hashToken, isPassword, newToken, passwordTurns } from 'backend/platform/secrets'
import { textIn } from 'backend/platform/texts'
import type { Person, Visitor } from 'backend/platform/visitor'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import type { Session } from 'live/server/LiveServer'
import { accountMethods, accountPublications } from 'model/accounts/accounts'
import { OwnUser, type UserRecord } from 'model/accounts/users'
import { MailboxRow } from 'model/messaging/emailSettings'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { fold } from 'model/platform/letters'
import { contactAdmin, isTooShort } from 'model/platform/passwords'
import type { LanguageCode } from 'model/platform/reference'
import { clean, partOf } from 'model/platform/schema'
import { isStandInHost } from 'model/platform/standIns'
import { isSolved } from './captcha'

const resetHours = 24
/** Browsers and phones that somebody stays signed in with; after that, the oldest has to ask again. */
const keptSessions = 20

/** So many wrong passwords for one name, or from one address, before a captcha is asked for. */
const failuresOfName = new Attempts(5)
const failuresOfAddress = new Attempts(30)
/** After so many for one name from one address, not even a captcha helps for a while. */
const failuresOfBoth = new Attempts(40)
/** The recovery page tells who has an account, so it does not answer everything that somebody asks. */
const questionsOfSession = new Attempts(10)
const questionsOfAddress = new Attempts(30)
const recoveries = new Attempts(5)

export const accountAnswers = answers(accountMethods, {
  login: slow((visitor, typed, password) => {
    const { backend, session } = visitor
    // Nothing is counted before its turn: when a whole office signs in at once, that looks like no guessing.
    return passwordTurns.take(session.address, async () => {
      const name = fold(typed.trim())
      const both = `${name} ${session.address}`
      if (failuresOfBoth.exceeded(both)) throw new CallError(403, contactAdmin)
      if (failuresOfName.exceeded(name) || failuresOfAddress.exceeded(session.address)) {
        if (!visitor.solvedCaptcha) throw new CallError(403, contactAdmin)
        visitor.solvedCaptcha = false
      }
      // Counted before the slow check, so that many guesses at once do not slip through.
      failuresOfName.add(name)
      failuresOfAddress.add(session.address)
      failuresOfBoth.add(both)
      const account = accountOf(backend, name)
      const hash = account && loginOf(backend, account._id).password
      const isRight = await isPassword(password, hash)
      // Somebody may have changed it while it was checked, to lock out whoever knew the old one.
      if (!account || !isRight || loginOf(backend, account._id).password !== hash)
        throw new CallError(403, failuresOfName.exceeded(name) ? contactAdmin : 'Wrong user or password')
      failuresOfName.forget(name)
      failuresOfBoth.forget(both)
      failuresOfAddress.takeBack(session.address)
      return signIn(visitor, account._id)
    })
  }),

  resume: slow(async ({ backend, session }, token) => {
    const hash = hashToken(token)
    const [login] = backend.store.table(Logins, '').lookUp('sessions.token', hash)
    const kept = login?.sessions.find(({ token }) => token === hash)
    if (!login || !kept || isExpired(kept)) throw new CallError('loginExpired')
    const person = { userId: login._id, token: hash }
    session.person = person
    try {
      backend.store.database.transaction(() => noteUse(backend, person))
    } catch (error) {
      // A full disk keeps nobody from reading.
      console.error(error)
    }
    return { userId: login._id, token }
  }),

  logout: ({ backend, session }) => {
    const { person } = session
    if (!person) return
    const login = loginOf(backend, person.userId)
    put(backend, { ...login, sessions: login.sessions.filter(({ token }) => token !== person.token) })
    endFileLinks(backend, person.userId)
    session.person = undefined
    for (const other of backend.live.sessions) if (other.person?.token === person.token) other.signOut('loggedOut')
  },

  forgotPassword: slow(async ({ backend, session }, { email }) => {
    if (questionsOfSession.exceeded(session) || questionsOfAddress.exceeded(session.address))
      throw new CallError(429, 'Too many requests')
    questionsOfSession.add(session)
    questionsOfAddress.add(session.address)
    const user = accountOf(backend, email)
    const address = user?.emails.find(({ address }) => fold(address) === fold(email.trim()))?.address
    if (!user || !address) throw new CallError(403, 'User not found')
    if (recoveries.exceeded(address)) throw new CallError(429, 'Too many requests')
    recoveries.add(address)
    const token = newToken()
    const until = new Date(Date.now() + resetHours * 3_600_000)
    backend.store.database.transaction(() =>
      put(backend, { ...loginOf(backend, user._id), reset: { token: hashToken(token), until, address } }),
    )
    const text = textIn(user.profile.language)
    const link = passwordLink(backend.publicUrl, token, user.profile.language)
    const mail = {
      to: address,
      subject: text('email.resetPassword.subject'),
      headers: linkMark(token),
      ...emailWithLink(`${text('email.resetPassword.content')}\n\n${link}\n`, link, text('email.resetPassword.reset')),
    }
    const { smtpUrl, dataDir } = backend.settings
    try {
      await backend.mailer.send(mail)
      if (dataDir && !smtpUrl) throw new Error('Without SMTP_URL, links for new passwords stay in the outbox')
    } catch (error) {
      console.error(error)
      // What brought no link does not count.
      recoveries.takeBack(address)
      throw new CallError(TolvanErrorReasons.serviceNotReached)
    }
  }),

  resetPassword: slow(async ({ backend, session }, token, password) => {
    if (isTooShort(password)) throw new CallError(400, 'Password too short')
    // Asked before the slow work, which is for nobody without a link, and after it, since each link works once.
    resetBy(backend, token)
    const hash = await passwordTurns.take(session.address, () => hashPassword(password))
    backend.store.database.transaction(() => changePassword(backend, resetBy(backend, token), hash))
  }),

  verifyEmail: ({ backend, session }, token) => {
    const users = backend.store.table(Users, '')
    const [login] = backend.store.table(Logins, '').lookUp('verify.token', hashToken(token))
    const user = login && users.get(login._id)
    if (!login?.verify || !user) {
      // Many press the button in the mail twice.
      if (users.get(session?.person?.userId ?? '')?.emails[0]?.verified) return
      throw new CallError(403, 'Verify email link expired')
    }
    const { address } = login.verify
    put(backend, { ...login, verify: undefined })
    backend.store.database.put(users, {
      ...user,
      emails: user.emails?.map(email => (email.address === address ? { ...email, verified: true } : email)),
    })
  },

  supportPhone: ({ backend }) => backend.settings.supportPhone ?? '',

  verifyCaptureResult: slow(async (visitor, solution) => {
    visitor.solvedCaptcha = await isSolved(visitor.backend.vault, solution)
    return { success: visitor.solvedCaptcha }
  }),

  'user.pushKey': slow(async ({ backend }) => (await pushKeys(backend)).publicKey),
  'user.setWebPlayerId': ({ backend, session }, web) => {
    const known = session?.person && loginOf(backend, session.person.userId).sessions
    // Every page says it again.
    if (known?.some(one => one.token === session?.person?.token && isSame(one.playerIds?.web, web))) return
    forgetAddress(backend, web.endpoint)
    setPlayerIds(backend, session, { web })
  },
  'user.setMobilePlayerId': ({ backend, session }, mobile) => setPlayerIds(backend, session, { mobile }),
  'user.unsetWebPlayerId': ({ backend, session }) => setPlayerIds(backend, session, {}),
  'user.unsetMobilePlayerId': ({ backend, session }) => setPlayerIds(backend, session, {}),
})

export const accountFeeds = feeds(accountPublications, {
  ownUser: ({ user }) => {
    const mailbox = user.email_settings && clean(MailboxRow, user.email_settings)
    return { users: [partOf(OwnUser, { ...user, email_settings: mailbox })] }
  },
  userActivateAndCompleted: ({ user: { _id, profile } }) => ({ users: [{ _id, profile }] }),
  user_access: me => {
    const group = me.table(UserGroups).get(me.user.profile.groupId ?? '')
    return { user_access: atMostOne(group && { _id: group._id, access: group.access }) }
  },
})

/** Whoever gets the link may never have signed in, so the page has to be told which language he reads. */
const linkTo =
  (page: string) =>
  (publicUrl: string, token: string, language: LanguageCode = 'az') =>
    `${publicUrl}/${page}/${token}?language=${language}`
/** Leads to the page where a password is chosen. */
export const passwordLink = linkTo('reset-password')
const confirmationLink = linkTo('verify-email')

interface MailError {
  code?: string
  reason?: string
  command?: string
}

/** The server takes mails from us, but not this one. Mailboxes tell the code as the reason. */
const isReceiverRefused = ({ reason, code = reason ?? '', command }: MailError) =>
  ['EENVELOPE', 'EMESSAGE'].includes(code) && command !== 'MAIL FROM'

/** Those that took no mail of ours within the last hour. */
const brokenMailboxes = new Attempts(1, 3_600_000)

/** Where Tolvan has no mail server of its own, the mailbox that the person's company has connected for such mails. */
function mailboxFor(backend: Backend, userId: string) {
  if (backend.settings.smtpUrl) return undefined
  const mailbox = new Me(backend, userId).tenant.email_settings
  return mailbox && !isStandInHost(mailbox.host) && !brokenMailboxes.exceeded(mailbox.auth.user) ? mailbox : undefined
}

/** Sends the link that confirms an address. */
export async function askToVerify(backend: Backend, userId: string, address: string) {
  const token = newToken()
  const mailbox = mailboxFor(backend, userId)
  const verify = { token: hashToken(token), address, isSent: !!(mailbox || backend.settings.smtpUrl) }
  backend.store.database.transaction(() => put(backend, { ...loginOf(backend, userId), verify }))
  const user = backend.store.table(Users, '').get(userId)
  const text = textIn(user?.profile.language)
  const link = confirmationLink(backend.publicUrl, token, user?.profile.language)
  const from = mailbox?.auth.user ?? backend.settings.mailFrom
  const body = text('email.verifyEmail.emailBody', user?.profile.firstname ?? '', link, from)
  const mail = {
    subject: text('email.verifyEmail.subject'),
    headers: linkMark(token),
    ...emailWithLink(body, link, text('accounts.confirmation')),
  }
  try {
    if (mailbox) {
      const leaving = { ...mail, from, to: [address], attachments: [] }
      await emailGatewayOf(mailbox).send(leaving, mailbox, new Me(backend, userId))
    } else await backend.mailer.send({ ...mail, to: address })
  } catch (error) {
    // While no mail leaves, nobody has been asked. An address that was refused is not tried again.
    if (!isReceiverRefused(error as MailError)) {
      backend.store.database.transaction(() => put(backend, { ...loginOf(backend, userId), verify: undefined }))
      if (mailbox) brokenMailboxes.add(mailbox.auth.user)
    }
    throw error
  }
}

/** An upgrade may find a whole company that has never been asked, and mail servers take many mails at once for spam. */
const askedAtOnce = 5

/**
 * Notifications go to confirmed addresses alone, so everybody who works here is asked for his once, and once more when
 * that mail has stayed in the outbox and others could leave by now.
 */
export async function askForAddresses(backend: Backend) {
  const isAsked = (userId: string, address: string) => {
    const { verify } = loginOf(backend, userId)
    return verify?.address === address && (verify.isSent || !(backend.settings.smtpUrl || mailboxFor(backend, userId)))
  }
  const unconfirmed = backend.store
    .table(Users, '')
    .find(({ profile }) => profile.isActive && profile.companyActive)
    .flatMap(({ _id, emails: [first] }) =>
      first && !first.verified && !isAsked(_id, first.address) ? { _id, address: first.address } : [],
    )
  for (const { _id, address } of unconfirmed.slice(0, askedAtOnce)) await askToVerify(backend, _id, address)
}

/**
 * Ends every login that the old password opened, and every link to a file that was given away; programs with a token of
 * their own go on. Whoever changes his own stays signed in where he does it, in all tabs of that browser.
 */
export function changePassword(backend: Backend, userId: string, hash: string, own?: Session<Person>) {
  const ownToken = own?.person?.token
  const { sessions, lastLogin, apiTokens, verify } = loginOf(backend, userId)
  const kept = sessions.filter(({ token }) => token === ownToken)
  put(backend, { _id: userId, password: hash, sessions: kept, lastLogin, apiTokens, verify })
  endFileLinks(backend, userId)
  backend.afterwards(() => {
    for (const session of backend.live.sessions) {
      const { person } = session
      if (person?.userId === userId && person.token !== ownToken) session.signOut('passwordChanged')
    }
  })
}

/** Nobody signs in with it any more, and whoever is signed in is sent out. */
export function closeAccount(backend: Backend, userId: string) {
  backend.store.database.remove(backend.store.table(Logins, ''), userId)
  backend.afterwards(() => {
    for (const session of backend.live.sessions) if (session.person?.userId === userId) session.signOut('accountClosed')
  })
}

/** The person's open pages get the new token at once. */
function endFileLinks({ store }: Backend, userId: string) {
  const users = store.table(Users, '')
  const user = users.get(userId)
  if (user) store.database.put(users, { ...user, profile: { ...user.profile, refreshToken: newToken() } })
}

/** Once a day is enough. The login that was used last goes last when there are too many. */
function noteUse(backend: Backend, { userId, token }: Person) {
  const login = loginOf(backend, userId)
  const session = login.sessions.find(session => session.token === token)
  if (!session || lastUse(session) > Date.now() - 86_400_000) return
  const others = login.sessions.filter(other => other !== session)
  put(backend, { ...login, sessions: [...others, { ...session, used: new Date() }] })
}

/** A page that stays open for months uses its login, too. */
export const noteOpenLogins = (backend: Backend) =>
  backend.store.database.transaction(() => {
    for (const { person } of backend.live.sessions) if (person) noteUse(backend, person)
  })

function signIn({ backend, session }: Visitor, userId: string) {
  const token = newToken()
  const login = loginOf(backend, userId)
  const since = new Date()
  const sessions = [...login.sessions.slice(1 - keptSessions), { token: hashToken(token), since }]
  backend.store.database.transaction(() => put(backend, { ...login, sessions, lastLogin: since }))
  session.person = { userId, token: hashToken(token) }
  return { userId, token }
}

/** Whoever has this user name or address, in whatever letters it is typed. */
export const accountOf = ({ store }: Backend, name: string): UserRecord | undefined =>
  store.table(Users, '').lookUp('loginNames', fold(name.trim()))[0]

/** Whose password the link from a mail may change. Others may read an address that he has left. */
function resetBy({ store }: Backend, token: string): string {
  const [login] = store.table(Logins, '').lookUp('reset.token', hashToken(token))
  const { until, address } = login?.reset ?? {}
  const own = store.table(Users, '').get(login?._id ?? '')?.emails
  if (!login || !until || until < new Date() || (address && !own?.some(email => email.address === address)))
    throw new CallError(403, 'Token expired')
  return login._id
}

const loginOf = ({ store }: Backend, userId: string): LoginRecord =>
  store.table(Logins, '').get(userId) ?? { _id: userId, sessions: [] }

export const lastLoginOf = (backend: Backend, userId: string) => loginOf(backend, userId).lastLogin

const put = ({ store }: Backend, login: LoginRecord) => store.database.put(store.table(Logins, ''), login)

/** The address of one browser goes with whoever has signed in there last. */
function setPlayerIds(backend: Backend, session: Session<Person> | undefined, playerIds: PlayerIds) {
  if (!session?.person) return
  const { userId, token } = session.person
  const login = loginOf(backend, userId)
  const sessions = login.sessions.map(one => (one.token === token ? { ...one, playerIds } : one))
  put(backend, { ...login, sessions })
}
