import { readFile } from 'node:fs/promises'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { dropFiles, fileOf, forgetFiles, keepFiles, placeOf } from 'backend/files/files'
import { answers, feeds, slow } from 'backend/platform/answers'
import type { Backend } from 'backend/platform/backend'
import { ClientCompanies, Contacts, ImportJobs, ImportLogs } from 'backend/platform/kinds'
import { Me } from 'backend/platform/me'
import { textIn } from 'backend/platform/texts'
import { CallError } from 'live/CallError'
import type { CompanyRecord } from 'model/companies/companies'
import type { ContactRecord } from 'model/contacts/contacts'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { importMethods, importPublications } from 'model/record/importMethods'
import { ImportLogRecord, type ImportType } from 'model/record/imports'
import { recordKinds } from 'model/record/recordKinds'
import { type CsvFault, readCsv } from './csv'
import { importTargets, rowReader } from './importRows'
import { employ } from './newRecords'

export const importAnswers = answers(importMethods, {
  parseImportData: slow(async (me, fileId, type) => {
    const { columns } = await readUpload(mayImport(me, type), fileId)
    return columns
  }),
  importData(me, request) {
    const { fileId, type } = request
    mayImport(me, type)
    // Asked again because the answer got lost: a file is imported once.
    const known = me.lookUp(ImportLogs, 'fileId', fileId).find(({ userId }) => userId === me.id)
    if (known) return known._id
    keepFiles(me, 'import_files', [ownUpload(me, fileId)._id])
    const { _id } = me.insert(ImportLogs, clean(ImportLogRecord, { userId: me.id, fileId }))
    me.insert(ImportJobs, { _id, userId: me.id, request, done: 0 })
    setImmediate(() => runImport(me, _id).catch(console.error))
    return _id
  },
  removeImportFile: (me, id) => forgetFiles(me, 'import_files', [ownUpload(me, id)._id]),
})

export const importFeeds = feeds(importPublications, {
  importLogById: (me, id) => ({ importLogs: me.find(ImportLogs, { _id: id, userId: me.id }) }),
})

/** Imports that a stopped process left go on where they were. */
export function resumeImports(backend: Backend) {
  for (const tenant of backend.tenants)
    for (const { _id, userId } of backend.store.table(ImportJobs, tenant).find())
      runImport(new Me(backend, userId), _id).catch(console.error)
}

const mayImport = (me: Me, type: ImportType) => me.needs(recordKinds[importTargets[type].record].module, 'import')

function ownUpload(me: Me, id: string) {
  const file = fileOf(me, 'import_files', id)
  if (file?.user_id !== me.id) throw new CallError(TolvanErrorReasons.noObjectFound)
  return file
}

const readUpload = async (me: Me, id: string) => readCsv(await readFile(placeOf(me.backend, ownUpload(me, id))))

/** So many rows are one transaction; in between, everybody else is served. */
const atOnce = 100
/** Nobody mends more by hand. The figures count all. */
const mostTold = 1000

/** Whatever happens, the log tells in the end how far it came. */
async function runImport(me: Me, id: string) {
  const log: Partial<ImportLogRecord> = { importedData: 0, allData: 0 }
  try {
    await takeRows(me, id, log)
  } catch (error) {
    console.error(error)
    log.errorLogs = [{ text: textIn(me.user.profile.language)('error') }]
  }
  // What a stop cuts off goes on at the next start.
  if (me.backend.store.isClosed) return
  me.transaction(() => {
    me.change(ImportLogs, id, log)
    me.remove(ImportJobs, id)
    dropFiles(me, 'import_files', [me.wants(ImportLogs, id).fileId])
  })
}

async function takeRows(me: Me, id: string, log: Partial<ImportLogRecord>) {
  const { request, done } = me.wants(ImportJobs, id)
  const { columns, rows, faults } = await readUpload(me, request.fileId)
  log.allData = rows.length
  if (faults.length > 0) {
    log.errorLogs = faults.slice(0, mostTold).map(fault => faultLog(me, fault))
    return
  }

  const read = rowReader(me, request, columns)
  const refused: { text: string; dataLine: string }[] = []
  const employers = new Set<string>()
  try {
    for (const [from, part] of portions(rows)) {
      await nextTurn()
      if (me.backend.store.isClosed) return
      me.transaction(() => {
        for (const { line, cells } of part) {
          const { record, errors } = read(cells)
          if (errors.length > 0) refused.push({ text: JSON.stringify(errors), dataLine: String(line) })
          // Before a restart, these were taken already.
          else if (from >= done) store(me, record)
          if ('company' in record && record.company) employers.add(record.company)
        }
        if (from >= done) me.change(ImportJobs, id, { done: from + part.length })
      })
      log.importedData = from + part.length - refused.length
      log.invalidDataLogs = refused.slice(0, mostTold)
    }
  } finally {
    // Also when the rest could not be taken: a link stands on both sides.
    await nameStaff(me, [...employers])
  }
}

function* portions<Entry>(all: Entry[]): Iterable<[from: number, part: Entry[]]> {
  for (let from = 0; from < all.length; from += atOnce) yield [from, all.slice(from, from + atOnce)]
}

function store(me: Me, record: ContactRecord | CompanyRecord) {
  if ('contactname' in record) {
    const company = record.company ? me.get(ClientCompanies, record.company) : undefined
    return me.insert(Contacts, { ...record, company: company?._id ?? null })
  }
  me.insert(ClientCompanies, { ...record, contacts: [] })
  for (const contact of new Set(record.contacts)) if (me.get(Contacts, contact)) employ(me, contact, record._id)
}

/** A company names its people once, at the end: a thousand of them would rewrite it a thousand times. */
async function nameStaff(me: Me, employers: string[]) {
  for (const [, part] of portions(employers)) {
    await nextTurn()
    if (me.backend.store.isClosed) return
    me.transaction(() => {
      for (const company of part.flatMap(id => me.get(ClientCompanies, id) ?? [])) {
        const staff = me.table(Contacts).lookUp('company', company._id)
        const contacts = new Set([...company.contacts, ...staff.map(({ _id }) => _id)])
        me.change(ClientCompanies, company._id, { contacts: [...contacts] })
      }
    })
  }
}

function faultLog(me: Me, { kind, line }: CsvFault) {
  const text = {
    columns: `Number of columns is inconsistent on line ${line}`,
    quotes: textIn(me.user.profile.language)('importOpenQuote', String(line)),
  }
  return { text: text[kind], line: String(line) }
}
