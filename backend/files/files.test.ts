/*
 * Tests how files are sent, opened, made smaller and removed, with real HTTP requests and a demo
 * backend on disk. begin gets a ticket and announces an upload, send brings bytes, upload does
 * both, and fetchAs asks for a stored file with a person's token. The tests share one backend and
 * leave files and unfinished uploads in it, so their order counts: the first cases expect an empty
 * uploads folder, and the last test needs a person who has sent nothing before. Work that goes on
 * after an answer is awaited with eventually.
 */
import { existsSync, readdirSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { request } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { changePassword } from 'backend/accounts/accounts'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { startHttp } from 'backend/http'
import { Users } from 'backend/platform/kinds'
import { eventually, openDemo } from 'backend/testing'
import { CallError } from 'live/CallError'
import { ContactRecord } from 'model/contacts/contacts'
import { FileRecord } from 'model/files/fileRecords'
import type { UploadCollection } from 'model/files/files'
import { newId } from 'model/platform/ids'
import { clean } from 'model/platform/schema'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { dropFiles, finishRemovals, forgetFiles, keepFiles, removeForgottenFiles } from './files'
import { Files } from './kinds'
import { finishUploads } from './uploads'

const { backend, callAs, publishTo } = await openDemo()
let http: Awaited<ReturnType<typeof startHttp>>
let url = ''
let picture: Buffer
beforeAll(async () => {
  http = await startHttp(backend)
  url = `http://127.0.0.1:${(http.server.address() as AddressInfo).port}`
  picture = await sharp({ create: { width: 900, height: 600, channels: 3, background: 'teal' } })
    .png()
    .toBuffer()
})
afterAll(async () => {
  await http.close()
  rmSync(backend.folder, { recursive: true })
})

const largestPicture = 26_214_400
/**
 * Zeros after a real beginning give an exact size while the first bytes still show a picture. A
 * start longer than the size would throw.
 */
const padded = (start: Buffer, size: number) => Buffer.concat([start, Buffer.alloc(size - start.length)])
const tus = { 'tus-resumable': '1.0.0' }

/**
 * Reads the record straight from the store, past the rights of any person.
 */
const fileNamed = (id: string) => backend.store.table(Files, demoTenant).get(id)

/** Announces a file and opens its upload. Gives the address for the bytes. */
async function begin(collection: UploadCollection, name: string, size: number, { id = newId(), sent = size } = {}) {
  // The ticket carries size, the request carries sent. They differ only where a test announces
  // more than its ticket allows.
  const ticket = String(callAs('demo', 'uploadTicket', { _id: id, collection, name, size }))
  const metadata = `ticket ${Buffer.from(ticket).toString('base64')}`
  const answer = await fetch(`${url}/upload`, {
    method: 'POST',
    headers: { ...tus, 'upload-length': String(sent), 'upload-metadata': metadata },
  })
  // The refusal comes as plain text; as a CallError it can be compared by its key, like one from
  // uploadTicket.
  if (!answer.ok) throw new CallError(await answer.text())
  return { id, address: url + answer.headers.get('location') }
}

const send = (address: string, bytes: Buffer, offset = 0) =>
  fetch(address, {
    method: 'PATCH',
    headers: { ...tus, 'content-type': 'application/offset+octet-stream', 'upload-offset': String(offset) },
    body: new Uint8Array(bytes),
  })

async function upload(collection: UploadCollection, name: string, bytes: Buffer, id = newId()): Promise<string> {
  const { address } = await begin(collection, name, bytes.length, { id })
  // An empty file is complete once it is announced, so there are no bytes to send.
  if (bytes.length === 0) return id
  const answer = await send(address, bytes)
  if (!answer.ok) throw new CallError(await answer.text())
  return id
}

const fetchAs = (user: string, id: string, rest = 'original', collection = 'notes_images', headers = {}) => {
  // Read anew at each call, so after a change of password this sends the new token.
  const { refreshToken = '' } = backend.store.table(Users, '').get(`demoUser${user}`)!.profile
  return fetch(`${url}/cdn/storage/${collection}/${id}/${rest}?xmtok=${refreshToken}`, { headers })
}

// The bytes are functions because this table is read before beforeAll has made the picture. The
// last column is the expected refusal, or undefined when the file is taken.
test.each<[string, UploadCollection, string, () => Buffer, string | undefined]>([
  ['the largest picture', 'notes_images', 'a.PNG', () => padded(picture, largestPicture), undefined],
  ['one byte more', 'notes_images', 'a.png', () => padded(picture, largestPicture + 1), 'invalidPhotoSize'],
  ['a gif', 'notes_images', 'a.gif', () => Buffer.from('GIF89a'), 'invalidPhotoType'],
  [
    'a program with the name of a picture',
    'notes_images',
    'a.png',
    () => Buffer.from('MZ\x90 run me'),
    'invalidPhotoType',
  ],
  ['an empty file', 'notes_file', 'a.txt', () => Buffer.alloc(0), undefined],
])('%s: %s', async (_what, collection, name, bytes, refusal) => {
  const id = newId()
  const outcome = await upload(collection, name, bytes(), id).catch((error: CallError) => error.error)
  expect(outcome).toBe(refusal ?? id)
  expect(fileNamed(id)?.size).toBe(refusal ? undefined : bytes().length)
  // Taken or refused, an upload leaves neither its bytes nor its .json behind.
  expect(readdirSync(join(backend.folder, 'uploads'))).toEqual([])
})

test('nobody sends bytes without a ticket, or more of them than it says', async () => {
  const forged = {
    ...tus,
    'upload-length': '5',
    'upload-metadata': `ticket ${Buffer.from('e30.x').toString('base64')}`,
  }
  const answer = await fetch(`${url}/upload`, { method: 'POST', headers: forged })
  expect([answer.status, await answer.text()]).toEqual([403, 'icaze_yoxdur'])
  // The ticket says 5 bytes and the upload announces 6, so it is refused before any byte is sent.
  await expect(begin('notes_file', 'a.txt', 5, { sent: 6 })).rejects.toThrow()
  const { address } = await begin('notes_file', 'a.txt', 5)
  // Here the announced length is right, but 8 bytes come for 5.
  expect((await send(address, Buffer.from('too long'))).ok).toBe(false)
  expect(() => callAs('former', 'uploadTicket', {})).toThrow('not activated')
})

test('an upload that broke off goes on, after a restart too', async () => {
  const bytes = padded(picture, 3_000_000)
  const { id, address } = await begin('notes_images', 'a.png', bytes.length)
  // The request promises all 3,000,000 bytes, writes the first million and is destroyed once some
  // have reached the disk. Its error then ends the wait.
  await new Promise<void>(broken => {
    const headers = {
      ...tus,
      'content-type': 'application/offset+octet-stream',
      'upload-offset': '0',
      'content-length': bytes.length,
    }
    const half = request(address, { method: 'PATCH', headers }).on('error', () => broken())
    half.write(bytes.subarray(0, 1_000_000))
    const arrived = join(backend.folder, 'uploads', address.split('/').at(-1)!)
    void eventually(() => expect(statSync(arrived).size).toBeGreaterThan(0)).finally(() => half.destroy())
  })
  const { port } = http.server.address() as AddressInfo
  await http.close()
  // On the same port, as the address of the upload contains it.
  http = await startHttp(backend, port)

  // How much arrived before the break varies, so the server is asked and the rest is sent from
  // there.
  const offset = Number((await fetch(address, { method: 'HEAD', headers: tus })).headers.get('upload-offset'))
  expect(offset).toBeGreaterThan(0)
  expect((await send(address, bytes.subarray(offset), offset)).ok).toBe(true)
  expect(Buffer.from(await (await fetchAs('demo', id)).arrayBuffer()).equals(bytes)).toBe(true)
})

test('a complete upload becomes a file although the process was stopped in between', async () => {
  const { id, address } = await begin('notes_file', 'a.txt', 5)
  // Puts all 5 announced bytes in place without a request, as if the process had stopped before it
  // could make a file of them. Only finishUploads can do that now.
  writeFileSync(join(backend.folder, 'uploads', address.split('/').at(-1)!), 'hello')
  await finishUploads(backend)
  expect(await (await fetchAs('demo', id, 'original', 'notes_file')).text()).toBe('hello')
})

test('a picture gets smaller versions; only active people who see its note fetch it', async () => {
  const id = await upload('notes_images', 'a.png', picture)
  // No record names the picture yet, so only its sender could open it.
  expect((await fetchAs('manager', id)).status).toBe(404)
  const hidden = clean(ContactRecord, { _id: 'hidden', contactname: 'Hidden', groupId: 'managers' })
  const { store } = backend
  store.database.transaction(() => store.database.put(store.table(Contacts, demoTenant), hidden))
  // The note now names the picture. The manager sees the contact in the managers group, the seller
  // does not, and the picture follows the note.
  callAs('demo', 'addNoteContact', { contact_id: 'hidden', text: 'Look', images: [id] })
  expect((await fetchAs('seller', id)).status).toBe(404)
  // Until the preview exists the original would be sent, 900 wide, and the sizes below would not
  // match.
  await eventually(() => expect(Object.keys(fileNamed(id)!.versions)).toContain('thumbnail100'))
  const small = Buffer.from(await (await fetchAs('manager', id, 'preview')).arrayBuffer())
  // 900 by 600 fitted inside 400 gives 600 × 400 / 900 = 266.7, rounded to 267.
  expect(await sharp(small).metadata()).toMatchObject({ format: 'png', width: 400, height: 267 })

  // A valid token without a right to the file ends in 404; a former colleague or no token at all
  // in 403.
  expect((await fetchAs('neighbour', id)).status).toBe(404)
  expect((await fetchAs('former', id)).status).toBe(403)
  expect((await fetch(`${url}/cdn/storage/notes_images/${id}/original`)).status).toBe(403)

  // Kept from before the change: the old token must stop working while the new one, which fetchAs
  // reads, works.
  const { refreshToken } = backend.store.table(Users, '').get('demoUsermanager')!.profile
  backend.store.database.transaction(() => changePassword(backend, 'demoUsermanager', 'hash'))
  expect((await fetch(`${url}/cdn/storage/notes_images/${id}/original?xmtok=${refreshToken}`)).status).toBe(403)
  expect((await fetchAs('manager', id)).status).toBe(200)
})

test('a picture that would fill the memory gets no smaller versions', async () => {
  // 8000 × 6300 is 50,400,000 points, just over the limit of 50,000,000.
  const huge = await sharp({ create: { width: 8000, height: 6300, channels: 3, background: 'teal' } })
    .jpeg()
    .toBuffer()
  // Only 27,000,000 points, but with 4 channels 108,000,000 bytes, over the 100,000,000 allowed
  // for a picture in layers.
  const inLayers = await sharp({ create: { width: 6000, height: 4500, channels: 4, background: 'teal' } })
    .png({ progressive: true })
    .toBuffer()
  const large = [await upload('notes_images', 'a.jpg', huge), await upload('notes_images', 'a.png', inLayers)]
  // Pictures are made smaller one at a time in order, so once this one has its versions, the two
  // before it have been passed over.
  const next = await upload('notes_images', 'b.png', picture)
  await eventually(() => expect(Object.keys(fileNamed(next)!.versions)).toHaveLength(3))
  for (const id of large) expect(Object.keys(fileNamed(id)!.versions)).toEqual(['original'])
})

test('a picture that is deleted before it has smaller versions is nothing to tell of', async () => {
  const told = vi.spyOn(console, 'error')
  const me = backend.member('demoUserdemo')
  const gone = [await upload('notes_images', 'a.png', picture), await upload('notes_images', 'b.png', picture)]
  // The files are still temporary, so this removes them while their turn in the queue may be
  // waiting or running.
  me.transaction(() => forgetFiles(me, 'notes_images', gone))
  const next = await upload('notes_images', 'c.png', picture)
  await eventually(() => expect(Object.keys(fileNamed(next)!.versions)).toHaveLength(3))
  // An error is told only while the record still exists, so a picture that vanished halfway stays
  // silent.
  expect(told).not.toHaveBeenCalled()
  told.mockRestore()
})

test('colleagues never see the token that opens files', () => {
  const { users } = publishTo('seller', 'thisComaniesResponsibleUsers')
  // Without this, an empty list would pass the next check.
  expect(users!.length).toBeGreaterThan(1)
  expect(JSON.stringify(users)).not.toContain('refreshToken')
})

test('what is no picture is never opened by the browser, and can be read in parts', async () => {
  // The name holds half a surrogate pair, which encodeURIComponent would throw on, and a mark that
  // turns the direction of text. Both must be gone from the name in the answer.
  const id = await upload('notes_file', 'qiymət\ud800 "\u202eyeni".html', Buffer.from('<script>alert(1)</script>'))
  // Both ends count: bytes 1 to 6 of <script> are the word without its brackets.
  const answer = await fetchAs('demo', id, 'original', 'notes_file', { range: 'bytes=1-6' })
  expect([answer.status, await answer.text()]).toEqual([206, 'script'])
  expect(answer.headers.get('x-content-type-options')).toBe('nosniff')
  expect(answer.headers.get('content-type')).toBe('application/octet-stream')
  expect(answer.headers.get('content-disposition')).toMatch(
    new RegExp(`^attachment.*''${encodeURIComponent('qiymət "yeni".html')}$`),
  )
})

test('files stay as long as a record names them', async () => {
  const me = backend.member('demoUserdemo')
  const [kept, forgotten, late] = [
    await upload('notes_file', 'a', picture),
    await upload('notes_file', 'b', picture),
    newId(),
  ]
  callAs('demo', 'setTempNotesFiles', kept, me.id, 'group')
  // One file is there and becomes permanent; the other has not been sent, so its id is noted and
  // it is kept on arrival.
  me.transaction(() => keepFiles(me, 'notes_file', [kept, late]))
  await upload('notes_file', 'c', picture, late)
  // The kept file belongs to this group too, but a record has taken it, so giving up the form
  // leaves it.
  callAs('demo', 'removeTemporaryNotesData', 'group')

  me.transaction(() => {
    // Makes every file older than the three days that one may wait for a record. Age alone removes
    // nothing: only the temporary one goes.
    for (const file of me.find(Files))
      me.change(Files, file._id, { createdAt: new Date(2020, 0) } as Partial<FileRecord>)
  })
  removeForgottenFiles(backend)
  expect([kept, forgotten, late].map(id => fileNamed(id) !== undefined)).toEqual([true, false, true])

  me.transaction(() => dropFiles(me, 'notes_file', [kept]))
  const folder = join(backend.folder, 'files', demoTenant)
  await eventually(() => expect([kept, forgotten].some(id => existsSync(join(folder, id)))).toBe(false))
})

test('what a process that ended has left of a removed file goes later, but not a file that came again', async () => {
  const me = backend.member('demoUserdemo')
  const [removed, again] = [await upload('notes_file', 'a', picture), await upload('notes_file', 'b', picture)]
  const folder = join(backend.folder, 'files', demoTenant)
  // The removal of bytes is left out, as if the process had ended right after the records were
  // removed.
  const left = vi.spyOn(backend, 'afterwards').mockImplementation(() => {})
  me.transaction(() => dropFiles(me, 'notes_file', [removed, again]))
  left.mockRestore()
  await upload('notes_file', 'b', picture, again)
  // Both files are still listed as removed, but the second has a record again, so its bytes stay.
  await finishRemovals(backend)
  expect([removed, again].map(id => existsSync(join(folder, id)))).toEqual([false, true])
})

test('a file that is begun again has one upload; nobody keeps more than a hundred', async () => {
  const uploads = join(backend.folder, 'uploads')
  const id = newId()
  const addresses = [await begin('notes_file', 'a.txt', 5, { id }), await begin('notes_file', 'a.txt', 5, { id })]
  expect(new Set(addresses.map(({ address }) => address)).size).toBe(1)
  // All begin at once. Each takes its place on disk before its bytes come, so the limit holds
  // among them too, and earlier unfinished uploads count.
  const many = await Promise.allSettled(Array.from({ length: 120 }, () => begin('notes_file', 'a.txt', 5)))
  expect(many.find(({ status }) => status === 'rejected')).toMatchObject({ reason: { error: 'tooManyUploads' } })
  const begun = readdirSync(uploads).filter(name => !name.endsWith('.json'))
  expect(begun).toHaveLength(100)

  const yesterday = new Date(Date.now() - 86_400_000)
  // A day is longer than the hour after which an upload may give way. The next begin finds the
  // hundred places taken and clears them all.
  for (const name of begun) utimesSync(join(uploads, name), yesterday, yesterday)
  await begin('notes_file', 'a.txt', 5)
  // The new upload alone: its bytes and its .json.
  expect(readdirSync(uploads)).toHaveLength(2)
})

test('nobody sends more than half a gigabyte that no record names', async () => {
  const me = backend.member('demoUsermurad')
  // Only announces a file and gives the text of the answer, which is empty when it is accepted.
  const send = (size: number) => {
    const id = newId()
    const ticket = String(callAs('murad', 'uploadTicket', { _id: id, collection: 'notes_file', name: 'a', size }))
    const metadata = `ticket ${Buffer.from(ticket).toString('base64')}`
    return fetch(`${url}/upload`, {
      method: 'POST',
      headers: { ...tus, 'upload-length': String(size), 'upload-metadata': metadata },
    }).then(answer => answer.text())
  }
  const file = { collection: 'notes_file' as const, name: 'a', versions: {}, company_id: demoTenant, user_id: me.id }
  me.transaction(() => me.insert(Files, clean(FileRecord, { ...file, _id: 'large', size: 499_999_980 })))
  // 499,999,980 and 15 fit. Another 15 would make 500,000,010 and is refused, while 5 gives
  // exactly 500,000,000. The first 15 counts although its bytes never came.
  expect([await send(15), await send(15), await send(5)]).toEqual(['', 'tooMuchUploaded', ''])
  // Once it counts as named by a record, the large file no longer weighs on the person's sum.
  me.transaction(() => me.change(Files, 'large', { temp: false }))
  expect(await send(15)).toBe('')
})
