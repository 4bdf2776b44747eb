declare module 'hoodiecrow-imap' {
  import type { Server } from 'node:net'

  interface MailServer {
    server: Server
    listen(port: number, host: string, ready: () => void): void
    appendMessage(mailbox: string, flags: string[], date: Date | false, raw: string): void
  }
  interface Options {
    plugins: string[]
    users: Record<string, { password: string }>
    storage: Record<string, { messages?: { raw: string; internaldate?: string; uid?: number }[] }>
  }
  export default function open(options: Options): MailServer
}
