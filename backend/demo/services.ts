/*
 * Makes the connection settings that a demo company has for mail, telephony, SMS and WhatsApp.
 * Whatever holds a password or key is built by a function, so each call asks for new tokens; a
 * caller that needs the same secrets twice has to keep the result. The company address and the
 * channel numbers are plain constants, which other code can compare with or refer to.
 */
import { newToken } from 'backend/platform/secrets'

// Hosts under ".example" are nobody's: the stand-in of each service answers for them.

const mailbox = (user: string) => ({
  host: 'smtp.tolvan.example',
  port: 465,
  secure: true,
  imapHost: 'imap.tolvan.example',
  imapPort: 993,
  imapSecure: true,
  auth: { user, pass: newToken() },
})
export const ownMailbox = () => mailbox('demo@tolvan.example')
export const companyMailbox = 'office@tolvan.example'

/**
 * Both ids are derived: extension('105', 'murad') gets _id demoExtension105 and userId
 * demoUsermurad. The userId ties the line to a person, so it has to match that user's id.
 */
const extension = (username: string, person: string) => ({
  _id: `demoExtension${username}`,
  username,
  secret: newToken(),
  userId: `demoUser${person}`,
})

export const [firstChannel, secondChannel] = ['994501400100', '994501400200'] as const

/** What the demo company has connected. */
export const serviceSettings = () => ({
  email_settings: mailbox(companyMailbox),
  sipSettings: {
    provider: 'sip3',
    server: 'pbx.tolvan.example',
    sipRegistrar: { host: 'pbx.tolvan.example', port: '5038', apiusername: 'tolvan', apisecret: newToken() },
    identities: [
      extension('101', 'demo'),
      extension('102', 'manager'),
      extension('103', 'seller'),
      extension('105', 'murad'),
    ],
    ftpDetails: { username: 'tolvan', password: newToken(), dir: '/recordings' },
    ftpExists: true,
    additionalParams: { timeToWait: 5, realTime: true },
  },
  smsSettings: { provider: 'SMS1', login: 'xezer-ticaret', pass: newToken(), balance: 500 },
  wazzupSettings: {
    channels: [
      { _id: 'demoWhatsapp', from: firstChannel, users: ['demoUserdemo', 'demoUsermanager'] },
      { _id: 'demoWhatsapp2', from: secondChannel, users: ['demoUserdemo', 'demoUserseller'] },
    ],
    apiKey: newToken(),
    endpoint: '40127583',
    webhookToken: newToken(),
  },
})
