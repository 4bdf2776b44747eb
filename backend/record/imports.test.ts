/*
 * Checks CSV imports from upload to stored records, against a demo backend whose data lies in a
 * temporary directory. A text is written to disk as an upload, a method is called in the name of a
 * demo user, and once the job table is empty, the log and the records are read straight from the
 * store. The tests work in order on the same data, so what one leaves behind is there for the
 * next. Tests about restarts put a new Backend into the shared variable, so helpers must read it
 * at the moment of use.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Journal } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { folderOf, pathOnDisk } from 'backend/files/files'
import { Files } from 'backend/files/kinds'
import { Backend } from 'backend/platform/backend'
import { Me } from 'backend/platform/me'
import type { Person } from 'backend/platform/visitor'
import { rules } from 'backend/rules'
import { eventually, openDemo } from 'backend/testing'
import Database from 'libsql'
import type { Session } from 'live/server/LiveServer'
import { FileRecord } from 'model/files/fileRecords'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { newId } from 'model/platform/ids'
import { clean } from 'model/platform/schema'
import type { ImportMapping } from 'model/record/imports'
import { afterAll, expect, test, vi } from 'vitest'
import { pauseImports, resumeImports } from './imports'
import { ContactSources, ImportJobs, ImportLogs, Tags } from './kinds'

/**
 * The factory of vi.mock is moved above the imports, so the flag it reads has to be hoisted as
 * well.
 */
const memory = vi.hoisted(() => ({ isFull: false }))
vi.mock('backend/platform/memory', async original => ({
  ...(await original<object>()),
  isMemoryFull: () => memory.isFull,
}))

const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-'))
let { backend } = await openDemo({ dataDir })
afterAll(() => {
  backend.store.close()
  rmSync(dataDir, { recursive: true })
})

/**
 * Calls with a session that holds nothing but a person. What comes back is the method's own
 * answer: importData returns its id or throws at once, while slow methods return a promise.
 */
const callAs = (user: string, name: string, ...args: unknown[]) =>
  backend.live.host.call({ person: { userId: `demoUser${user}`, token: '' } } as Session<Person>, name, args)

/** A file that the person has uploaded. */
function uploaded(text: string, user = 'demo'): string {
  const { store } = backend
  const file = clean(FileRecord, {
    _id: newId(),
    collection: 'import_files',
    name: 'people.csv',
    size: text.length,
    versions: {},
    company_id: demoTenant,
    user_id: `demoUser${user}`,
  })
  mkdirSync(folderOf(backend, file), { recursive: true })
  writeFileSync(pathOnDisk(backend, file), text)
  store.database.transaction(() => store.database.put(store.table(Files, demoTenant), file))
  return file._id
}

type Mapped = [column: string, field: string, type?: string]
const request = (fileId: string, mappings: Mapped[], more = {}) => ({
  fileId,
  type: 'ContactImportApi',
  mappings: mappings.map(
    ([importFieldName, mapFieldName, type]): ImportMapping => ({ importFieldName, mapFieldName, type }),
  ),
  dateFormat: 'DD.MM.YYYY HH:mm',
  responsibleUser: 'demoUsermanager',
  groupId: '',
  ...more,
})

const logOf = (id: string) => backend.store.table(ImportLogs, demoTenant).get(id)!
/**
 * Waits until the tenant has no job left at all, not just this one, so a test must not leave
 * another import running. The job is removed in the transaction that writes the log, so the log is
 * complete by then.
 */
async function ended(id: unknown) {
  await eventually(() => expect(backend.store.table(ImportJobs, demoTenant).size).toBe(0))
  return logOf(String(id))
}
const contactNamed = (contactname: string) => backend.store.table(Contacts, demoTenant).find({ contactname })[0]

test('rows become contacts as the add form makes them', async () => {
  const [company] = backend.store.table(ClientCompanies, demoTenant).find()
  const [tag] = backend.store.table(Tags, demoTenant).find()
  const file = uploaded(
    [
      'Ad;Mobil;Ev;Doğum günü;Şirkət;Cins;Teq;Şəhər;Əlavə edilib',
      `Quliyeva, Aysel;050 123 45 67 / 055 765 43 21;012 555 01 23;14.03.1991;${company!.companyname};qadın;${tag!.name};Bakı`,
      ';050 111 11 11;;;;;;',
      'Murad;;;31.02.1990;;;;',
      'Lalə',
      'Tural;;;;;;;;06.05.2019 10:30',
    ].join('\r\n'),
  )
  const mappings: Mapped[] = [
    ['Ad', 'contactname'],
    ['Mobil', 'phones', 'mobile'],
    ['Ev', 'phones', 'city'],
    ['Doğum günü', 'birthday'],
    ['Şirkət', 'company'],
    ['Cins', 'gender'],
    ['Teq', 'tagIds'],
    ['Əlavə edilib', 'createdAt'],
  ]
  const journal = backend.store.entries(Journal, demoTenant)
  // Kept to show below that the import added a single entry with count 3, and not one for each
  // contact: the second newest entry must still be this one.
  const [latest] = journal.newest({}, 0, 1)
  const log = await ended(callAs('demo', 'importData', request(file, mappings)))

  expect(log).toMatchObject({ importedData: 3, allData: 5 })
  expect(journal.newest({}, 0, 2)).toMatchObject([
    { object_type: 'contact', action: 'import', count: 3 },
    { _id: latest!._id },
  ])
  expect(log.invalidDataLogs?.map(({ text, dataLine }) => [dataLine, JSON.parse(text!)])).toEqual([
    ['3', [{ name: 'contactname', type: 'required' }]],
    ['4', [{ name: 'birthday', type: 'invalidDate' }]],
  ])
  const aysel = contactNamed('Quliyeva, Aysel')!
  // Each row is dated a millisecond before the one above it. Aysel is row 0 and Lalə row 3, so
  // Aysel is 3 ms newer and stands first in a list that begins with the newest.
  expect(aysel.createdAt > contactNamed('Lalə')!.createdAt).toBe(true)
  // The slash splits one cell into two mobile numbers. Keys are the digits without the leading
  // zero: 050 123 45 67 gives 501234567. Midnight of 14 March, local time, is 20:00 UTC on the
  // 13th, as the clock there is four hours ahead.
  expect(aysel).toMatchObject({
    phones: [
      { type: 'mobile', number: '050 123 45 67' },
      { type: 'mobile', number: '055 765 43 21' },
      { type: 'city', number: '012 555 01 23' },
    ],
    phoneKeys: ['501234567', '557654321', '125550123'],
    birthday: new Date('1991-03-13T20:00:00Z'),
    birthdayString: '14.03',
    company: company!._id,
    gender: 'female',
    tagIds: [tag!._id],
    responsibleUser: 'demoUsermanager',
    author: 'demoUserdemo',
    groupId: 'none',
    publicData: true,
  })
  // The link stands on both sides. The company's side is written by nameStaff after the last row,
  // but still before the job goes away.
  expect(backend.store.table(ClientCompanies, demoTenant).get(company!._id)?.contacts).toContain(aysel._id)
  expect(contactNamed('Tural')?.createdAt).toEqual(new Date('2019-05-06T06:30:00Z'))
  expect(backend.store.table(Files, demoTenant).get(file)).toBeUndefined()
})

const customer: Mapped[] = [
  ['Ad', 'contactname'],
  ['Şirkət', 'company'],
  ['Kateqoriya', 'contactCategory'],
  ['Mənbə', 'contactSource'],
  ['Cins', 'gender'],
  ['Teq', 'tagIds'],
]

test('what rows name and nobody has entered is made or told with its lines, and the rows are taken', async () => {
  // These four cells fill company, category, source and gender. The second row spells the company
  // with another case and one more space, and must still find the one made for the first.
  const unknown = 'Nar, MMC;Gold client;Sərgi 2026;F'
  const file = uploaded(
    [
      'Ad;Şirkət;Kateqoriya;Mənbə;Cins;Teq',
      `Naməlum 1;${unknown};Novruz, VIP`,
      `Naməlum 2;${unknown.replace('MMC', ' mmc')};novruz`,
      ';Heç kimin şirkəti;;Heç kimin mənbəyi;;Heç kimin teqi',
      `Naməlum 3;-;Client;—;F;`,
    ].join('\n'),
  )
  // The row without a name also carries a company, a source and a tag of its own. It is refused,
  // so none of these may be counted or made. A dash in a cell counts as empty.
  const asked = request(file, customer)
  expect(await callAs('demo', 'checkImport', asked)).toMatchObject({
    added: { company: 1, contactSource: 1, tagIds: 1 },
  })
  const log = await ended(callAs('demo', 'importData', asked))

  expect(log).toMatchObject({ importedData: 3, allData: 4 })
  const told = log.invalidDataLogs!.map(({ text, dataLine }) => [dataLine, ...JSON.parse(text!)])
  expect(told).toEqual([
    ['4', { name: 'contactname', type: 'required' }],
    ['2–3', { type: 'leftOut', name: 'contactCategory', value: 'Gold client' }],
    ['2–3, 5', { type: 'leftOut', name: 'gender', value: 'F' }],
  ])
  const tags = backend.store.table(Tags, demoTenant).find()
  const [novruz, ...otherTags] = tags.filter(({ name }) => /novruz/i.test(name))
  const sources = backend.store.table(ContactSources, demoTenant).find()
  const [fair, ...otherSources] = sources.filter(({ value }) => /2026|Heç/.test(value))
  const companies = backend.store.table(ClientCompanies, demoTenant).find()
  const [nar, ...otherCompanies] = companies.filter(({ companyname }) => /^Nar|Heç/.test(companyname))
  expect([otherTags, otherSources, otherCompanies]).toEqual([[], [], []])
  const contacts = ['Naməlum 1', 'Naməlum 2', 'Naməlum 3'].map(name => contactNamed(name)!)
  expect(contacts.map(({ tagIds }) => tagIds)).toEqual([[novruz!._id, 'vip'], [novruz!._id], []])
  expect(contacts.map(({ company }) => company)).toEqual([nar!._id, nar!._id, null])
  expect(contacts.map(({ contactSource }) => contactSource)).toEqual([fair!._id, fair!._id, 'none'])
  expect(nar).toMatchObject({
    companyname: 'Nar, MMC',
    contactSource: fair!._id,
    responsibleUser: 'demoUsermanager',
    contacts: expect.arrayContaining([contacts[0]!._id, contacts[1]!._id]),
  })
})

test('people who have a company keep it, and names that several have mean nobody', async () => {
  const people = uploaded('Ad\nTək Boş\nTək İşli\nİki Eyni\nİki Eyni\n')
  await ended(callAs('demo', 'importData', request(people, [['Ad', 'contactname']])))
  const companiesOf = (text: string) => {
    const mappings: Mapped[] = [
      ['Şirkət', 'companyname'],
      ['İşçilər', 'contacts'],
    ]
    return callAs('demo', 'importData', request(uploaded(text), mappings, { type: 'CompanyImportApi' }))
  }
  const employerOf = (name: string) =>
    backend.store.table(ClientCompanies, demoTenant).get(contactNamed(name)?.company ?? '')?.companyname
  await ended(companiesOf('Şirkət;İşçilər\nKöhnə İş;Tək İşli\n'))

  const log = await ended(
    companiesOf('Şirkət;İşçilər\n;Tək Boş\nYeni İş;Tək İşli, Tək Boş, İki Eyni\nBaşqa İş;Tək Boş\n'),
  )
  expect(log.invalidDataLogs!.map(({ text, dataLine }) => [dataLine, ...JSON.parse(text!)])).toEqual([
    ['2', { type: 'required', name: 'companyname' }],
    ['3', { type: 'leftOut', name: 'contacts', value: 'Tək İşli' }],
    ['3', { type: 'leftOut', name: 'contacts', value: 'İki Eyni' }],
    ['4', { type: 'leftOut', name: 'contacts', value: 'Tək Boş' }],
  ])
  expect(['Tək İşli', 'Tək Boş', 'İki Eyni'].map(employerOf)).toEqual(['Köhnə İş', 'Yeni İş', undefined])

  const staff = uploaded('Ad;Şirkət\nYeni İşçi;Eyni MMC\n')
  // Two companies of one name come in, as an import of companies does not merge them. The
  // contact's cell then fits both and is left out.
  await ended(companiesOf('Şirkət;İşçilər\nEyni MMC;\nEyni MMC;\n'))
  const mappings: Mapped[] = [
    ['Ad', 'contactname'],
    ['Şirkət', 'company'],
  ]
  const { invalidDataLogs } = await ended(callAs('demo', 'importData', request(staff, mappings)))
  expect(JSON.parse(invalidDataLogs![0]!.text!)).toEqual([{ type: 'leftOut', name: 'company', value: 'Eyni MMC' }])
})

test('who may not add tags, sources or companies reads that they were left out', async () => {
  const mayImport = vi.spyOn(Me.prototype, 'can').mockImplementation((_module, action) => action === 'import')
  const file = uploaded('Ad;Şirkət;Mənbə;Teq\nTeqsiz;Gizli MMC;Gizli mənbə;Gizli teq\n')
  const mappings = customer.filter(([column]) => ['Ad', 'Şirkət', 'Mənbə', 'Teq'].includes(column))
  const log = await ended(callAs('demo', 'importData', request(file, mappings)))
  // Restored only after the import has ended, because the rows are read in the background, after
  // importData has given its answer.
  mayImport.mockRestore()
  expect(log.importedData).toBe(1)
  expect(log.invalidDataLogs!.flatMap(({ text }) => JSON.parse(text!))).toEqual([
    { type: 'leftOut', name: 'contactSource', value: 'Gizli mənbə' },
    { type: 'leftOut', name: 'tagIds', value: 'Gizli teq' },
    { type: 'leftOut', name: 'company', value: 'Gizli MMC' },
  ])
  const { store } = backend
  const sources = store.table(ContactSources, demoTenant).find({ value: 'Gizli mənbə' })
  const companies = store.table(ClientCompanies, demoTenant).find({ companyname: 'Gizli MMC' })
  expect([sources, companies, store.table(Tags, demoTenant).find({ name: 'Gizli teq' })]).toEqual([[], [], []])
})

test('others are served while a large file is read', async () => {
  const file = uploaded(`Ad;Telefon\n${'Aysel Quliyeva;050 123 45 67\n'.repeat(99_000)}`)
  let served = 0
  // The timer can tick only while the event loop is free, so the count shows whether reading holds
  // up the process.
  const other = setInterval(() => served++, 5)
  await callAs('demo', 'parseImportData', file, 'ContactImportApi')
  // Somebody goes on matching columns: the first trial ends when he asks for the next one.
  const trials = ['contactname', 'post'].map(field => callAs('demo', 'checkImport', request(file, [['Ad', field]])))
  // The second trial puts its request into latestTrials in place of the first, which then returns
  // an empty object at its next portion.
  expect(await trials[0]).toEqual({})
  // The second trial enters itself only after its file has been read, and the first has just seen
  // that entry. The rows are in memory by now, so the trial ends normally without the file.
  callAs('demo', 'removeImportFile', file)
  await trials[1]
  clearInterval(other)
  expect(served).toBeGreaterThan(10)
})

test.each([
  ['rows', 'a\n'.repeat(5_000_000)],
  ['columns', `a${',a'.repeat(5_000_000)}`],
  ['letters in a row', `a\n${'a'.repeat(60_000)}`],
])('a file with too many %s is refused', async (_what, text) => {
  const file = uploaded(text)
  // The same refusal arrives in two ways: as an error from the call that waits for the columns,
  // and as text in the log of the import, whose call has already been answered.
  await expect(callAs('demo', 'parseImportData', file, 'ContactImportApi')).rejects.toThrow('importTooLarge')
  const { errorLogs, importedData } = await ended(callAs('demo', 'importData', request(file, [['a', 'contactname']])))
  expect([importedData, errorLogs]).toEqual([0, [{ text: expect.stringContaining('too large') }]])
})

test('a trial tells the same before anything is stored', async () => {
  const text = 'Ad;Telefon;Teq\nSınaq 1;9.94501E+11;Sınaq teqi\n;050 111 00 01;\n'
  const columns: Mapped[] = [
    ['Ad', 'contactname'],
    ['Telefon', 'phones', 'mobile'],
    ['Teq', 'tagIds'],
  ]
  const asked = request(uploaded(text), columns)
  const trial = await callAs('demo', 'checkImport', asked)
  expect(backend.store.table(Tags, demoTenant).find({ name: 'Sınaq teqi' })).toEqual([])
  expect(contactNamed('Sınaq 1')).toBeUndefined()

  const { importedData, allData, invalidDataLogs } = await ended(callAs('demo', 'importData', asked))
  expect(invalidDataLogs).toHaveLength(2)
  // The trial's answer has the fields of the log and also counts what would be made. Both go
  // through rowReader and ImportReport, which keeps them alike.
  expect(trial).toEqual({ importedData, allData, invalidDataLogs, added: { tagIds: 1 } })
  const shifted = request(uploaded('Ad,Telefon\nAysel,050\nQuliyev, Murad,055\n'), [['Ad', 'contactname']])
  expect(await callAs('demo', 'checkImport', shifted)).toMatchObject({ errorLogs: [{ line: '3' }] })
})

test('a column goes to one field only', () => {
  const twice: Mapped[] = [
    ['Ad', 'contactname'],
    ['Ad', 'phones', 'mobile'],
  ]
  expect(() => callAs('demo', 'importData', request(uploaded('Ad\nAysel\n'), twice))).toThrow('mappings')
})

test.each([
  ['YYYY-MM-DD HH:mm', ['1991-03-14', '1991-03-14 00:00:00', '14.03.1991', '14.3.1991 0:00']],
  ['M/D/YYYY', ['3/14/1991', '03/14/1991', '1991-03-14']],
  ['DD/MM/YYYY', ['14/03/1991', '14/3/1991']],
])('dates said to be %s may also stand there as %j', async (dateFormat, dates) => {
  const names = dates.map((_, index) => `${dateFormat} ${index}`)
  const file = uploaded(['Ad;Doğum günü', ...names.map((name, index) => `${name};${dates[index]}`)].join('\n'))
  const mappings: Mapped[] = [
    ['Ad', 'contactname'],
    ['Doğum günü', 'birthday'],
  ]
  await ended(callAs('demo', 'importData', request(file, mappings, { dateFormat })))
  // Each date is the 14th of March, whatever its notation, so one expected value does for them. A
  // refused row would give undefined here.
  expect(names.map(name => contactNamed(name)?.birthdayString)).toEqual(names.map(() => '14.03'))
})

test('a file with shifted cells is refused as a whole, and the log says where', async () => {
  const file = uploaded('Ad,Telefon\nAysel,050\nQuliyev, Murad,055\n')
  const log = await ended(callAs('demo', 'importData', request(file, [['Ad', 'contactname']])))
  expect(log).toMatchObject({ importedData: 0, errorLogs: [{ text: 'Number of columns is inconsistent on line 3' }] })
})

test("nobody reads or imports another person's file, or without the right", async () => {
  const file = uploaded('Ad\nAysel\n', 'manager')
  // importData throws at once while parseImportData rejects; the async wrapper turns both into a
  // rejection.
  const call = (user: string, name: string, ...args: unknown[]) => (async () => callAs(user, name, ...args))()
  await expect(call('demo', 'parseImportData', file, 'ContactImportApi')).rejects.toThrow()
  await expect(call('demo', 'importData', request(file, [['Ad', 'contactname']]))).rejects.toThrow()
  // The seller owns this file, so what fails is the right to import.
  await expect(call('seller', 'parseImportData', uploaded('Ad\n', 'seller'), 'ContactImportApi')).rejects.toThrow()
  const forStrangers = request(uploaded('Ad\n'), [['Ad', 'contactname']], { responsibleUser: 'demoUserneighbour' })
  await expect(call('demo', 'importData', forStrangers)).rejects.toThrow()
  expect(await call('manager', 'parseImportData', file, 'ContactImportApi')).toMatchObject([
    { name: 'Ad', value: 'Aysel' },
  ])
})

test('whoever takes a file back while it is read is told that it is gone', async () => {
  const file = uploaded('Ad\nAysel\n')
  // Not awaited, so that the file is taken back while it is still being read. When the read fails,
  // readUpload asks for the record once more and reports its absence instead of the read error.
  const read = callAs('demo', 'parseImportData', file, 'ContactImportApi')
  callAs('demo', 'removeImportFile', file)
  await expect(read).rejects.toMatchObject({ error: TolvanErrorReasons.noObjectFound })
})

test('where the rest of a file cannot be taken, a company still names those of its people who came in', async () => {
  const { _id, companyname } = backend.store.table(ClientCompanies, demoTenant).find()[0]!
  const staff = Array.from({ length: 150 }, (_, index) => `Yarımçıq ${index};${companyname}`)
  const insert = Me.prototype.insert
  // The 121st row fails inside the transaction of its portion, which is undone with it. Portions
  // before it stay, hence at least 100 contacts below. Other inserts go through to the real
  // method.
  const broken = vi.spyOn(Me.prototype, 'insert').mockImplementation(function (this: Me, kind, record) {
    if ('contactname' in record && record.contactname === 'Yarımçıq 120') throw new Error('The disk is full')
    return insert.call(this, kind, record) as typeof record
  })
  vi.spyOn(console, 'error').mockImplementationOnce(() => undefined)
  const file = uploaded(['Ad;Şirkət', ...staff].join('\n'))
  const columns: Mapped[] = [
    ['Ad', 'contactname'],
    ['Şirkət', 'company'],
  ]
  const { errorLogs } = await ended(callAs('demo', 'importData', request(file, columns)))
  broken.mockRestore()

  expect(errorLogs).toHaveLength(1)
  const employed = backend.store.table(Contacts, demoTenant).find({ company: _id })
  expect(employed.length).toBeGreaterThanOrEqual(100)
  const { contacts } = backend.store.table(ClientCompanies, demoTenant).get(_id)!
  expect(new Set(contacts)).toEqual(new Set(employed.map(({ _id }) => _id)))
})

test('an import that a stop cut off goes on after it, takes each row once and makes nothing anew', async () => {
  const names = Array.from({ length: 1_500 }, (_, index) => `Idxal ${index}`)
  const file = uploaded(['Ad;Teq', ...names.map(name => `${name};Yarımçıq`)].join('\n'))
  const asked = request(file, [
    ['Ad', 'contactname'],
    ['Teq', 'tagIds'],
  ])
  const id = callAs('demo', 'importData', asked)
  // The file cannot be given up or imported again meanwhile.
  callAs('demo', 'removeImportFile', file)
  // The log is found by its fileId and user, so a repeated call gets the first id and starts no
  // second job.
  expect(callAs('demo', 'importData', asked)).toBe(id)
  const imported = () =>
    backend.store
      .table(Contacts, demoTenant)
      .find()
      .filter(({ contactname }) => contactname.startsWith('Idxal'))
  await vi.waitFor(() => expect(imported().length).toBeGreaterThan(0), { interval: 1, timeout: 100_000 })
  backend.store.close()
  expect(imported().length).toBeLessThan(names.length)

  backend = new Backend(backend.settings, rules)
  const tagsNamed = (name: string) => backend.store.table(Tags, demoTenant).find({ name })
  // The file still says Yarımçıq. If the resumed import resolved that name afresh, it would make
  // the tag again; the test wants no tag of the old name afterwards.
  await callAs('demo', 'editTag', tagsNamed('Yarımçıq')[0]!._id, 'Bütöv')
  resumeImports(backend)
  expect(await ended(id)).toMatchObject({ importedData: 1_500, allData: 1_500 })
  expect([tagsNamed('Yarımçıq').length, tagsNamed('Bütöv').length]).toEqual([0, 1])
  expect(new Set(imported().map(({ contactname }) => contactname)).size).toBe(1_500)
  expect(imported()).toHaveLength(1_500)
})

test('an import ends before the memory is full, and says so', async () => {
  memory.isFull = true
  const log = await ended(callAs('demo', 'importData', request(uploaded('Ad\nArtıq'), [['Ad', 'contactname']])))
  memory.isFull = false
  expect([log.importedData, log.errorLogs?.[0]?.text]).toEqual([0, expect.stringContaining('memory is nearly full')])
  expect(contactNamed('Artıq')).toBeUndefined()
})

test('an import waits while the disk is full', async () => {
  const id = callAs('demo', 'importData', request(uploaded('Ad\nSəbirli'), [['Ad', 'contactname']]))
  // Only these two are faked, so the minute of waiting can be skipped while nextTurn, which rests
  // on setImmediate, still runs.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const full = vi.spyOn(Database.prototype, 'exec').mockImplementation(() => {
    throw Object.assign(new Error('database or disk is full'), { code: 'SQLITE_FULL' })
  })
  const told = vi.spyOn(console, 'error').mockReturnValue()
  // goOn prints the error and sets its timer in the same step, so once the print is seen, there is
  // a timer to run.
  await eventually(() => expect(told).toHaveBeenCalled())
  told.mockRestore()
  full.mockRestore()
  expect(contactNamed('Səbirli')).toBeUndefined()
  vi.runOnlyPendingTimers()
  vi.useRealTimers()
  expect(await ended(id)).toMatchObject({ importedData: 1 })
  expect(contactNamed('Səbirli')).toBeDefined()
})

test('an import that ended two processes is given up; stops that somebody asked for do not count', async () => {
  const restart = () => {
    backend.store.close()
    backend = new Backend(backend.settings, rules)
    resumeImports(backend)
  }
  const file = uploaded('Ad\nSağ qalan\n')
  const asked = callAs('demo', 'importData', request(file, [['Ad', 'contactname']]))
  // pauseImports sets starts to 0 and the resume raises it to 1, three times over, so it never
  // reaches the 2 at which an import is given up.
  for (const _ of [1, 2, 3]) {
    pauseImports(backend)
    restart()
  }
  expect(await ended(asked)).toMatchObject({ importedData: 1, allData: 1 })

  const fatal = uploaded('Ad\nSon damla\n')
  const id = callAs('demo', 'importData', request(fatal, [['Ad', 'contactname']]))
  // Without a pause the count goes from none to 1 to 2. Both restarts run in one go, with no turn
  // between them in which a row could be stored, hence 0 rows in the message.
  restart()
  restart()
  expect((await ended(id)).errorLogs).toEqual([{ text: expect.stringContaining('given up after 0 rows') }])
  expect(contactNamed('Son damla')).toBeUndefined()
})

test('the import of somebody who is removed ends, and companies name those of its people who came in', async () => {
  const company = backend.store.table(ClientCompanies, demoTenant).find()[0]!
  const rows = Array.from({ length: 20_000 }, (_, index) => `Gedən ${index};${company.companyname}`)
  const file = uploaded(`Ad;Şirkət\n${rows.join('\n')}`, 'manager')
  const mappings: Mapped[] = [
    ['Ad', 'contactname'],
    ['Şirkət', 'company'],
  ]
  callAs('manager', 'importData', request(file, mappings))
  await eventually(() => expect(contactNamed('Gedən 0')).toBeDefined())
  await callAs('demo', 'removeUser', 'demoUsermanager')
  const taken = () => backend.store.table(Contacts, demoTenant).find({ company: company._id })
  const named = () => backend.store.table(ClientCompanies, demoTenant).get(company._id)!.contacts
  // The log cannot be waited for, since the job goes with the user. Both sides are read anew on
  // each try until nameStaff has caught up with the contacts that came in.
  await eventually(() => expect(named()).toHaveLength(taken().length))
  expect(contactNamed('Gedən 19999')).toBeUndefined()
  // The upload is gone too, although this import never reached the transaction that drops it.
  expect(backend.store.table(Files, demoTenant).get(file)).toBeUndefined()
})
