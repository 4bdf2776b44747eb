import { type AddressInfo, createServer, type Socket } from 'node:net'

/** "24-Dec-2026 17:05:09 +0000" */
const momentText = (date: Date) => `${date.toUTCString().slice(5, 25).replace(' ', '-').replace(' ', '-')} +0000`

const day = 86_400_000

/** A mail server for tests: one mailbox, whose password is "right", and as much IMAP as Tolvan speaks. */
export async function openTestInbox(...emails: string[]) {
  let inbox: { uid: number; source: string; arrived: Date; isRead?: boolean }[] = []
  let [last, uidValidity] = [0, 1]
  const sockets = new Set<Socket>()
  const tell = (news: string) => {
    for (const socket of sockets) socket.write(`* ${news}\r\n`)
  }
  const add = (source: string, arrived = new Date()) => {
    inbox.push({ uid: ++last, source, arrived })
    tell(`${inbox.length} EXISTS`)
  }
  for (const email of emails) add(email)
  const place = (uid: number) => inbox.findIndex(email => email.uid === uid)
  /** Somebody reads it with another program. */
  const read = (uid: number) => {
    inbox[place(uid)]!.isRead = true
    tell(`${place(uid) + 1} FETCH (FLAGS (\\Seen))`)
  }
  /** Another program moves it away; what this gives moves it back. */
  const take = (uid: number) => {
    const number = place(uid) + 1
    const [{ source, arrived }] = inbox.splice(place(uid), 1) as [(typeof inbox)[number]]
    tell(`${number} EXPUNGE`)
    return () => add(source, arrived)
  }
  /** As after a move to another machine. Whoever is connected has to come again. */
  const renumber = () => {
    uidValidity++
    inbox = inbox.map((email, index) => ({ ...email, uid: index + 1 }))
    last = inbox.length
    for (const socket of sockets) socket.destroy()
  }

  const answers: Record<string, (asked: string) => string> = {
    CAPABILITY: () => '* CAPABILITY IMAP4rev1 IDLE\r\n',
    LIST: () => '* LIST () "/" INBOX\r\n',
    EXAMINE: () =>
      `* ${inbox.length} EXISTS\r\n* OK [UIDVALIDITY ${uidValidity}] -\r\n* OK [UIDNEXT ${last + 1}] -\r\n`,
    'UID SEARCH'(asked) {
      const [, range = '1:*'] = /UID ([\d:*,]+)/.exec(asked) ?? []
      const [, since] = /SINCE "?([\w-]+)/.exec(asked) ?? []
      const [first, isOpen] = [Number.parseInt(range, 10), range.endsWith(':*')]
      const isWanted = ({ uid, isRead, arrived }: (typeof inbox)[number]) => {
        if (/\bSEEN\b/.test(asked) && !isRead) return false
        // Where the server stands, it may still be yesterday.
        if (since && +arrived - day < Date.parse(`${since.replaceAll('-', ' ')} UTC`)) return false
        // The newest one belongs to every open range.
        return isOpen ? uid >= first || uid === inbox.at(-1)!.uid : range.split(',').includes(String(uid))
      }
      return `* SEARCH ${inbox.flatMap(email => (isWanted(email) ? email.uid : [])).join(' ')}\r\n`
    },
    'UID FETCH'(asked) {
      const uid = Number.parseInt(asked, 10)
      const { source, arrived } = inbox[place(uid)]!
      const head = `UID ${uid} FLAGS () INTERNALDATE "${momentText(arrived)}"`
      return `* ${place(uid) + 1} FETCH (${head} BODY[]<0> {${Buffer.byteLength(source)}}\r\n${source})\r\n`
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
  return { server, port: (server.address() as AddressInfo).port, add, read, take, renumber }
}
