import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { accountOf } from './accounts/accounts'
import type { NewCompany } from './founding/foundCompany'
import { askToFound, foundWhenWanted } from './newCompanies'
import { Me } from './platform/me'
import { hashToken } from './platform/secrets'
import { Pipelines } from './staged/kinds'
import { openDemo } from './testing'

const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-companies-'))
const { backend, sessionOf } = await openDemo({ dataDir })
afterAll(() => {
  backend.store.close()
  rmSync(dataDir, { recursive: true })
})

test('while Tolvan runs, each of two commands at once gets its answer, and a company stands beside the others', async () => {
  const wish: NewCompany = {
    name: "Olga's Shop",
    firstname: 'Olga',
    lastname: 'Owner',
    address: 'Olga@shop.example',
    language: 'ru',
    currency: 'usDollar',
    reset: hashToken('link'),
  }
  const before = readdirSync(dataDir)
  const answers = [wish, { ...wish, address: 'SELLER@tolvan.example' }].map(wish => askToFound(dataDir, wish))
  foundWhenWanted(backend)
  expect(await Promise.all(answers)).toEqual([
    { publicUrl: '', hints: expect.arrayContaining([expect.stringContaining('demo people')]) },
    { refusal: expect.stringContaining('has an account already') },
  ])
  expect(readdirSync(dataDir)).toEqual(before)

  const call = (name: string, ...args: unknown[]) => backend.live.host.call(sessionOf(), name, args)
  await call('resetPassword', 'link', 'a good password')
  await call('login', 'olga@shop.example', 'a good password')
  const olga = new Me(backend, accountOf(backend, 'olga@shop.example')!._id)
  expect(olga.colleagues()).toEqual([olga.user])
  expect(olga.find(Pipelines)).toMatchObject([{ pipe: 'Продажи' }])
})
