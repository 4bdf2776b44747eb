/*
 * Turns uploaded CSV files into contacts or companies, after a look at the columns and a trial
 * that stores nothing. importData only writes a log and a job and answers with their shared id;
 * the work then runs in the background through goOn and runImport. takeRows stores the rows
 * portion by portion and notes in the job how many are done, which is where resumeImports lets it
 * go on after a restart. As long as the job exists, the import is unfinished: the log gets its
 * result in the transaction that removes the job.
 */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { dropFiles, forgetFiles, keepFiles, ownUpload, pathOnDisk } from 'backend/files/files'
import { answers, feeds, slow } from 'backend/platform/answers'
import type { Backend } from 'backend/platform/backend'
import { checkLinks } from 'backend/platform/links'
import { CompanyMe, Me } from 'backend/platform/me'
import { isMemoryFull } from 'backend/platform/memory'
import { recordTables } from 'backend/platform/recordTables'
import { isDiskFull } from 'backend/platform/storage'
import { textIn } from 'backend/platform/texts'
import { CallError } from 'live/CallError'
import type { CompanyRecord } from 'model/companies/companies'
import type { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { importMethods, importPublications } from 'model/record/importMethods'
import { ImportLogRecord, type ImportRequest, type ImportType } from 'model/record/imports'
import { recordKinds, typeOf } from 'model/record/recordKinds'
import type { CsvFault, CsvRow, PackedCsv } from './csv'
import { readInThread } from './csvThread'
import { happened } from './happened'
import { ImportReport, mostTold } from './importReport'
import { importTargets, rowReader } from './importRows'
import { type ImportJob, ImportJobs, ImportLogs } from './kinds'
import { employ } from './newRecords'

/** Whoever matches another column needs no answer about those before. */
const latestTrials = new Map<string, ImportRequest>()

export const importAnswers = answers(importMethods, {
  parseImportData: slow(async (me, fileId, type) => {
    const { columns, refusal } = await readUpload(mayImport(me, type), fileId)
    if (refusal) throw new CallError(refusal)
    return columns
  }),
  checkImport: slow(async (me, request) => {
    const file = await readUpload(mayImport(me, request.type), request.fileId)
    const allData = file.rowCount
    const errorLogs = faultsOf(me, file)
    if (errorLogs.length > 0) return { importedData: 0, allData, errorLogs }
    const added: Record<string, number> = {}
    // For a trial the reader counts what it would make; nothing is stored, and the records it
    // returns are dropped.
    const read = rowReader(me, request, file.columns, { counts: added })
    const report = new ImportReport()
    latestTrials.set(me.id, request)
    for await (const rows of rowsOf(file)) {
      // Compared by identity, not by content. The entry is set after the file has been read, so of
      // two trials the one whose reading ended later goes on.
      if (latestTrials.get(me.id) !== request) return {}
      for (const { line, cells } of rows) report.add(line, read(cells, new Date()))
    }
    latestTrials.delete(me.id)
    return { importedData: allData - report.refusedCount, allData, invalidDataLogs: report.logs(), added }
  }),
  importData(me, request) {
    const { fileId, type, responsibleUser, groupId } = request
    mayImport(me, type)
    checkLinks(me, recordTables[importTargets[type].record], { responsibleUser, groupId })
    // Asked again because the answer got lost: a file is imported once.
    const known = me.lookUp(ImportLogs, 'fileId', fileId).find(({ userId }) => userId === me.id)
    if (known) return known._id
    keepFiles(me, 'import_files', [ownUpload(me, 'import_files', fileId)._id])
    const { _id } = me.insert(ImportLogs, clean(ImportLogRecord, { userId: me.id, fileId }))
    // The job has the id of its log, so runImport finds both with the one id that the caller also
    // gets.
    me.insert(ImportJobs, { _id, userId: me.id, request, done: 0 })
    me.afterwards(() => goOn(me, _id))
    return _id
  },
  removeImportFile: (me, id) => forgetFiles(me, 'import_files', [ownUpload(me, 'import_files', id)._id]),
})

export const importFeeds = feeds(importPublications, {
  importLogById: (me, id) => ({ importLogs: me.find(ImportLogs, { _id: id, userId: me.id }) }),
})

/** Imports that a stopped process left go on where they were, but one that has ended two processes is given up. */
export function resumeImports(backend: Backend) {
  // The raised count is stored before the import goes on, so a crash right afterwards is counted
  // too.
  for (const { _id, userId } of countStarts(backend, (starts = 0) => starts + 1))
    void goOn(new Me(backend, userId), _id)
}

/** Before a stop that somebody asked for: no import is to blame for it. */
export const pauseImports = (backend: Backend) => countStarts(backend, () => 0)

function countStarts({ store, tenants }: Backend, count: (starts?: number) => number): ImportJob[] {
  return store.database.transaction(() =>
    tenants.flatMap(tenant => {
      const table = store.table(ImportJobs, tenant)
      const jobs = table.find()
      for (const job of jobs) store.database.put(table, { ...job, starts: count(job.starts) })
      return jobs
    }),
  )
}

const mayImport = (me: Me, type: ImportType) => me.needs(recordKinds[importTargets[type].record].module, 'import')

async function readUpload(me: Me, id: string) {
  const file = ownUpload(me, 'import_files', id)
  return readInThread(pathOnDisk(me.backend, file), me.tenantId).catch(error => {
    // Its owner may have taken it back meanwhile.
    ownUpload(me, 'import_files', id)
    throw error
  })
}

/** Between two portions, everybody else is served. */
async function* rowsOf({ portions }: PackedCsv) {
  for (const portion of portions) {
    // setImmediate lets waiting input and output through; awaiting a promise that is already
    // settled would not give way to it.
    await nextTurn()
    yield JSON.parse(new TextDecoder().decode(portion)) as CsvRow[]
  }
}

/** On a full disk it waits for space. */
const goOn = (me: Me, id: string): Promise<void> =>
  runImport(me, id).catch(error => {
    console.error(error)
    // The job is still in the store, so the timer need not keep the process alive: a stop
    // meanwhile leaves the rest to resumeImports.
    if (isDiskFull(error)) setTimeout(goOn, 60_000, me, id).unref()
  })

/** Whatever happens, the log tells in the end how far it came. */
async function runImport(me: Me, id: string) {
  const log: Partial<ImportLogRecord> = { importedData: 0, allData: 0 }
  const job = me.wants(ImportJobs, id)
  // It brings to an end what somebody has begun who is removed meanwhile, and his job with him.
  const company = new CompanyMe(me.backend, me.tenantId)
  try {
    if (job.starts && job.starts > 1) await giveUp(me, job, log)
    else await takeRows(me, job, log, company)
  } catch (error) {
    // Passed on before log and job are touched, so that the next try reads done anew and goes on
    // from there.
    if (isDiskFull(error)) throw error
    if (isOver(company, id)) return
    console.error(error)
    log.errorLogs = [{ text: say(me, 'error') }]
  }
  // What a stop cuts off goes on at the next start.
  if (isOver(company, id)) return
  // One transaction for the whole ending: if the job went without the log, nobody would learn the
  // result; if it stayed, a finished import would run again.
  me.transaction(() => {
    me.change(ImportLogs, id, log)
    me.remove(ImportJobs, id)
    if (log.importedData)
      happened(me, {
        type: typeOf(importTargets[job.request.type].record),
        action: 'import',
        count: log.importedData,
      })
    dropFiles(me, 'import_files', [me.wants(ImportLogs, id).fileId])
  })
}

const isOver = (company: Me, id: string) => company.backend.store.isClosed || !company.get(ImportJobs, id)

async function takeRows(me: Me, { _id, request, done }: ImportJob, log: Partial<ImportLogRecord>, company: Me) {
  const file = await readUpload(me, request.fileId)
  const errorLogs = faultsOf(me, file)
  if (errorLogs.length > 0) {
    log.errorLogs = errorLogs
    return
  }

  log.allData = file.rowCount
  // Lists begin with the newest: the first row of the file stands first.
  const begun = me.wants(ImportLogs, _id).createdAt.valueOf()
  let seen = 0
  // Before a restart, these were taken already.
  const isRepeated = () => seen < done
  const read = rowReader(me, request, file.columns, { begun, isRepeated })
  const report = new ImportReport()
  const employers = new Set<string>()
  try {
    for await (const rows of rowsOf(file)) {
      if (isOver(company, _id)) return
      if (isMemoryFull()) {
        // A resumed run may end here before it has caught up: with done at 500 and seen at 0, 500
        // rows have been handled.
        log.errorLogs = [{ text: say(me, 'importMemoryFull', Math.max(seen, done)) }]
        return
      }
      // The rows and the new done are stored together or not at all. Written apart, a stop in
      // between would make the next run take the portion twice.
      me.transaction(() => {
        for (const { line, cells } of rows) {
          // Repeated rows are read as well, though not stored, so that the report covers them and
          // their employers are named at the end.
          const { record, errors, told } = read(cells, new Date(begun - seen))
          report.add(line, { errors, told })
          if (errors.length === 0 && !isRepeated()) store(me, record)
          if (errors.length === 0 && 'company' in record && record.company) employers.add(record.company)
          seen++
        }
        if (!isRepeated()) me.change(ImportJobs, _id, { done: seen })
      })
      // Set after the transaction, so a portion that failed is not counted.
      log.importedData = seen - report.refusedCount
    }
  } finally {
    log.invalidDataLogs = report.logs()
    // Also when the rest could not be taken: a link stands on both sides.
    await nameStaff(company, employers)
  }
}

async function giveUp(me: Me, { _id, done }: ImportJob, log: Partial<ImportLogRecord>) {
  log.errorLogs = [{ text: say(me, 'importGivenUp', done) }]
  const begun = me.wants(ImportLogs, _id).createdAt
  // Contacts from another import of that time may be among them, which changes nothing: nameStaff
  // adds just those whose company is already set.
  const taken = me.table(Contacts).find(({ importedAt }) => !!importedAt && importedAt >= begun)
  await nameStaff(me, new Set(taken.flatMap(({ company }) => company ?? [])))
}

function store(me: Me, record: ContactRecord | CompanyRecord) {
  if ('contactname' in record) {
    // A company that is gone by now becomes null, not a dead link.
    const company = record.company ? me.get(ClientCompanies, record.company) : undefined
    return me.insert(Contacts, { ...record, company: company?._id ?? null })
  }
  // Begins without people; employ is then given those who have no company yet, so nobody is taken
  // from another one.
  me.insert(ClientCompanies, { ...record, contacts: [] })
  const free = record.contacts.filter(contact => !me.get(Contacts, contact)?.company)
  employ(me, free, record._id)
}

/** A company names its people once, at the end: a thousand of them would rewrite it a thousand times. */
async function nameStaff(me: Me, employers: Set<string>) {
  for (const id of employers) {
    await nextTurn()
    if (me.backend.store.isClosed) return
    // Read after the turn, as somebody may have changed or removed the company meanwhile.
    const company = me.get(ClientCompanies, id)
    if (!company) continue
    const staff = me.table(Contacts).lookUp('company', id)
    const contacts = new Set([...company.contacts, ...staff.map(({ _id }) => _id)])
    me.transaction(() => me.change(ClientCompanies, id, { contacts: [...contacts] }))
  }
}

const say = (me: Me, key: string, ...values: unknown[]) => textIn(me.user.profile.language)(key, ...values.map(String))

/**
 * For a refused file the reason is the one entry; otherwise the first faults are listed, up to
 * mostTold.
 */
const faultsOf = (me: Me, { refusal, faults }: PackedCsv) =>
  refusal ? [{ text: say(me, refusal) }] : faults.slice(0, mostTold).map(fault => faultLog(me, fault))

function faultLog(me: Me, { kind, line }: CsvFault) {
  const text = {
    columns: `Number of columns is inconsistent on line ${line}`,
    quotes: say(me, 'importOpenQuote', line),
  }
  return { text: text[kind], line: String(line) }
}
