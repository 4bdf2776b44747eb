import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Collection } from 'live/client/Collection'
import { Connection } from 'live/client/Connection'
import { when } from 'mobx'
import { newId } from 'model/platform/ids'
import { afterAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { copyFile, wishFile } from './platform/copies'

Object.assign(globalThis, { WebSocket })

const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-'))
const started: ChildProcess[] = []
afterAll(() => {
  for (const child of started) child.kill('SIGKILL')
  rmSync(dataDir, { recursive: true })
})

/** A back-end in a process of its own, so that it can be killed for good. */
async function start() {
  const child = spawn(process.execPath, ['--import', 'tsx', 'backend/main.ts'], {
    env: { ...process.env, DATA_DIR: dataDir, PORT: '0', DEMO_PASSWORD: 'open sesame' },
  })
  started.push(child)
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
  return { connection, tags, kill: () => child.kill('SIGKILL') }
}

test('killed in the middle of writing, the back-end has kept everything that it answered; no other one joins in', async () => {
  const first = await start()
  const answered: string[] = []
  const writers = Array.from({ length: 20 }, async () => {
    for (;;) {
      const _id = newId()
      await first.connection.call('addTag', [{ _id, name: `Tag ${_id}` }])
      answered.push(_id)
      if (answered.length === 100) first.kill()
    }
  })
  await Promise.allSettled(writers)
  first.connection.close()
  expect(answered.length).toBeGreaterThanOrEqual(100)

  const second = await start()
  const feed = second.connection.subscribe('tags', [])
  await when(() => feed.ready)
  const kept = new Set(feed.documents().map(tag => tag._id))
  expect(answered.filter(id => !kept.has(id))).toEqual([])

  writeFileSync(join(dataDir, wishFile), '')
  await vi.waitFor(() => expect(existsSync(join(dataDir, wishFile))).toBe(false), 100_000)
  expect(existsSync(join(dataDir, copyFile))).toBe(true)
  // Two that keep the records in memory would undo each other's changes.
  await expect(start()).rejects.toThrow(`running in ${dataDir}`)
  second.connection.close()
}, 240_000)
