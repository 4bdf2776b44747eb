/*
 * Kills a real back-end process in the middle of its work and checks what a second one finds in
 * the same data directory. The first test does so with tags being written, the second with mails
 * being sent. Both tests use one directory, and a second process is refused while another runs
 * there, so each back-end must be dead before the next start is meant to succeed. The test talks
 * to them as a client, over a live connection.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { Collection } from 'live/client/Collection'
import { Connection } from 'live/client/Connection'
import { when } from 'mobx'
import type { SentEmailRow } from 'model/messaging/emailMethods'
import { newId } from 'model/platform/ids'
import { afterAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { copyFile, wishFile } from './platform/copies'
import { eventually } from './testing'

// Node may have no WebSocket of its own, and the client connection is meant for an environment
// that has one, so this has to happen before the first connection is made.
Object.assign(globalThis, { WebSocket })

const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-'))
const started: ChildProcess[] = []
// SIGKILL leaves no time for a shutdown, which is fine here, and the directory can go once the
// processes have been told to end.
afterAll(() => {
  for (const child of started) child.kill('SIGKILL')
  rmSync(dataDir, { recursive: true })
})

/** A back-end in a process of its own, so that it can be killed for good. */
async function start() {
  // Port 0 lets the system choose a free one, so a second back-end can be started beside the first
  // without a clash over the port.
  const child = spawn(process.execPath, ['--import', 'tsx', 'backend/main.ts'], {
    env: { ...process.env, DATA_DIR: dataDir, PORT: '0', DEMO_PASSWORD: 'open sesame' },
  })
  // Remembered before it is known whether the start succeeds, so that a back-end that fails to
  // start is cleaned up too.
  started.push(child)
  // Output arrives in pieces, so it is collected until an address can be found in it. Anything on
  // stderr before that makes the start fail with that text, which is how the refusal of a second
  // back-end is seen. Once the promise is settled, later output changes nothing.
  const url = await new Promise<string>((found, failed) => {
    let printed = ''
    child.stdout.on('data', data => {
      printed += data
      const address = printed.match(/http:\/\/\S+/)
      if (address) found(address[0])
    })
    child.stderr.on('data', data => failed(new Error(String(data))))
  })
  const tags = new Collection()
  const connection = new Connection({
    url: `${url.replace('http', 'ws')}/live`,
    collection: () => tags,
  })
  await connection.call('login', ['demo', 'open sesame'])
  async function kill() {
    child.kill('SIGKILL')
    // The exit event comes once. Waiting for it after the process has already ended would never
    // finish, hence the look at both codes first.
    if (child.exitCode === null && child.signalCode === null) await once(child, 'exit')
  }
  return { connection, tags, kill }
}

test('killed in the middle of writing, the back-end has kept everything that it answered; no other one joins in', async () => {
  const first = await start()
  const answered: string[] = []
  // Twenty writers at a time make it likely that some calls are still under way at the moment of
  // the kill. Their loops have no end of their own; a call that fails after the kill is what stops
  // each of them.
  const writers = Array.from({ length: 20 }, async () => {
    for (;;) {
      const _id = newId()
      await first.connection.call('addTag', [{ _id, name: `Tag ${_id}` }])
      // Reached only after the answer, so the list holds just what the back-end has promised to
      // keep.
      answered.push(_id)
      // Compared with === so that the kill is started once. Answers already on their way may still
      // raise the count above 100.
      if (answered.length === 100) void first.kill()
    }
  })
  // The writers are expected to end in failure, so allSettled is used where all would reject.
  await Promise.allSettled(writers)
  first.connection.close()
  expect(answered.length).toBeGreaterThanOrEqual(100)

  const second = await start()
  const feed = second.connection.subscribe('tags', [])
  await when(() => feed.ready)
  const kept = new Set(feed.documents().map(tag => tag._id))
  // One direction only: tags that were stored but never answered may be there as well.
  expect(answered.filter(id => !kept.has(id))).toEqual([])

  // An empty file with this name asks for a copy of the data. That it disappears shows that the
  // wish was taken up, and the copy must be there by then.
  writeFileSync(join(dataDir, wishFile), '')
  await eventually(() => expect(existsSync(join(dataDir, wishFile))).toBe(false))
  expect(existsSync(join(dataDir, copyFile))).toBe(true)
  // Two that keep the records in memory would undo each other's changes.
  await expect(start()).rejects.toThrow(`running in ${dataDir}`)
  second.connection.close()
  await second.kill()
})

test('killed in the middle of 200 mails, the back-end sends the others, and none of them twice', async () => {
  const outbox = join(dataDir, 'outbox')
  const addresses = Array.from({ length: 200 }, (_, index) => `reader${index}@tea.example`)
  // File names in the outbox hold the address after the first space, so ' reader' picks out the
  // mails of this test. Before the first mail the folder may not exist.
  const left = () => (existsSync(outbox) ? readdirSync(outbox).filter(name => name.includes(' reader')) : [])
  const first = await start()
  const mail = { receiverType: 2, emailFromType: 1, subject: 'Çay', html: '<p>Salam</p>' } as const
  const receivers = addresses.map(email => ({ email }))
  await first.connection.call('sendBulkEmail', [mail, receivers])
  // Kills only after 50 mails have gone out, and the check below that fewer than 200 have done so
  // proves that the work was really interrupted.
  while (left().length < 50) await wait(5)
  await first.kill()
  first.connection.close()
  expect(left().length).toBeLessThan(200)

  const second = await start()
  // Two pages of 100 rows cover the 200 mails.
  const pages = [1, 2].map(page => second.connection.subscribe('sentEmails', [100, page, { name: 'reader' }]))
  const states = () =>
    pages.flatMap(page => page.documents() as SentEmailRow[]).map(({ emailTo, sent }) => [emailTo[0]!, sent])
  // Keyed by address, so a size of 200 means that each receiver has a row. A state of 0 is one
  // that has not ended yet.
  const ends = () => new Map(states() as [string, number][])
  await eventually(() => {
    expect(ends().size).toBe(200)
    expect([...ends().values()]).not.toContain(0)
  })
  const arrived = left().map(name => name.split(' ')[1]!.replace('.eml', ''))
  // A set drops repeats, so equal lengths mean that no address was sent to twice.
  expect(arrived).toHaveLength(new Set(arrived).size)
  const failed = addresses.filter(address => ends().get(address) === 2)
  // Of those that were on their way nobody knows.
  expect(failed.length).toBeLessThanOrEqual(3)
  // Each address must be accounted for, either by a file in the outbox or by a state of 2, which
  // counts as failed.
  expect(addresses.filter(address => !arrived.includes(address) && !failed.includes(address))).toEqual([])
  second.connection.close()
})
