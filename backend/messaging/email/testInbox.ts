import { type AddressInfo, createServer, type Socket } from 'node:net'

/** "24-Dec-2026 17:05:09 +0000" */
const momentText = (date: Date) => `${date.toUTCString().slice(5, 25).replace(' ', '-').replace(' ', '-')} +0000`

/** A mail server for tests: one mailbox, whose password is "right", and as much IMAP as Tolvan speaks. */
export async function openTestInbox(...emails: string[]) {
  const inbox: { source: string; arrived: Date; isRead?: boolean }[] = []
  const sockets = new Set<Socket>()
  const add = (source: string, arrived = new Date()) => {
    inbox.push({ source, arrived })
    for (const socket of sockets) socket.write(`* ${inbox.length} EXISTS\r\n`)
  }
  for (const email of emails) add(email)
  /** Somebody reads it with another program. */
  const read = (uid: number) => {
    inbox[uid - 1]!.isRead = true
    for (const socket of sockets) socket.write(`* ${uid} FETCH (FLAGS (\\Seen))\r\n`)
  }

  const answers: Record<string, (asked: string) => string> = {
    CAPABILITY: () => '* CAPABILITY IMAP4rev1 IDLE\r\n',
    LIST: () => '* LIST () "/" INBOX\r\n',
    EXAMINE: () => `* ${inbox.length} EXISTS\r\n* OK [UIDVALIDITY 1] -\r\n* OK [UIDNEXT ${inbox.length + 1}] -\r\n`,
    'UID SEARCH'(asked) {
      const first = Number(/UID (\d+):\*/.exec(asked)?.[1] ?? 1)
      // The newest one belongs to every such range.
      const uids = inbox.map((_, index) => index + 1)
      const found = /\bSEEN\b/.test(asked)
        ? uids.filter(uid => inbox[uid - 1]!.isRead)
        : uids.filter(uid => uid >= first || uid === inbox.length)
      return `* SEARCH ${found.join(' ')}\r\n`
    },
    'UID FETCH'(asked) {
      const uid = Number.parseInt(asked, 10)
      const { source, arrived } = inbox[uid - 1]!
      const head = `UID ${uid} FLAGS () INTERNALDATE "${momentText(arrived)}"`
      return `* ${uid} FETCH (${head} BODY[]<0> {${Buffer.byteLength(source)}}\r\n${source})\r\n`
    },
  }

  const server = createServer(socket => {
    let begun = ''
    let idle = ''
    sockets.add(socket)
    socket.on('error', () => undefined).on('close', () => sockets.delete(socket))
    socket.write('* OK ready\r\n')
    socket.on('data', data => {
      const lines = (begun + data).split('\r\n')
      begun = lines.pop()!
      for (const line of lines) {
        // "DONE", which ends IDLE, has no tag of its own.
        const [, tag = idle, command = '', asked = ''] = /^(\w+) ((?:UID )?\w+) ?(.*)$/.exec(line) ?? []
        if (command === 'IDLE') {
          idle = tag
          socket.write('+ idling\r\n')
        } else if (command === 'LOGIN' && !/ "?right"?$/.test(asked)) socket.write(`${tag} NO Wrong password\r\n`)
        else socket.write(`${answers[command]?.(asked) ?? ''}${tag} OK done\r\n`)
      }
    })
  })
  await new Promise<void>(ready => server.listen(0, '127.0.0.1', ready))
  return { server, port: (server.address() as AddressInfo).port, add, read }
}
