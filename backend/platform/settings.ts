import { join, resolve } from 'node:path'

const builtClient = join(import.meta.dirname, '../../dist/client')

/** What the environment decides. Everything else is data. */
export interface Settings {
  port: number
  host: string
  /** Left out: everything stays in memory, as in tests. */
  dataDir?: string
  /** The built client. */
  clientDir: string
  /** The demo people's password; without it a random one is made and printed once. */
  demoPassword?: string
  /** Encrypts stored secrets; without it a key file in the data folder does. */
  secretKey?: string
  /** Where mail goes, e.g. smtps://user:password@host; without it into the outbox folder. */
  smtpUrl?: string
  mailFrom: string
  /** The address under which people reach this service; links in mails start with it. */
  publicUrl?: string
  /** Names and addresses in the server's own network that customers may have it reach, such as an exchange. */
  localHosts?: readonly string[]
  /** Whom people call who cannot sign in. */
  supportPhone?: string
}

export function settingsFrom(env: NodeJS.ProcessEnv): Settings {
  return {
    port: Number(env.PORT || 3000),
    host: env.HOST || '127.0.0.1',
    dataDir: resolve(env.DATA_DIR || 'data'),
    clientDir: resolve(env.CLIENT_DIR || builtClient),
    demoPassword: env.DEMO_PASSWORD || undefined,
    secretKey: env.SECRET_KEY || undefined,
    smtpUrl: env.SMTP_URL || undefined,
    mailFrom: env.MAIL_FROM || 'Tolvan <no-reply@localhost>',
    publicUrl: env.PUBLIC_URL?.replace(/\/+$/, '') || undefined,
    localHosts: env.LOCAL_HOSTS?.toLowerCase().match(/[^\s,;]+/g) ?? [],
    supportPhone: env.SUPPORT_PHONE?.trim() || undefined,
  }
}
