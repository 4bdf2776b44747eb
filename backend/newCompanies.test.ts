import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { accountOf } from './accounts/accounts'
import { foundCompany, type NewCompany } from './founding/foundCompany'
import { askToFound, foundWhenWanted } from './newCompanies'
import { Tenants } from './platform/kinds'
import { Me } from './platform/me'
import { hashToken, openVault, vaultKey } from './platform/secrets'
import { openStorage } from './platform/storage'
import { Pipelines } from './staged/kinds'
import { openDemo } from './testing'

const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-companies-'))
const { backend, sessionOf } = await openDemo({ dataDir })
afterAll(() => {
  backend.store.close()
  rmSync(dataDir, { recursive: true })
})

const wish: NewCompany = {
  name: "Olga's Shop",
  firstname: 'Olga',
  lastname: 'Owner',
  address: 'Olga@shop.example',
  language: 'ru',
  currency: 'usDollar',
  reset: hashToken('link'),
}

test('while Tolvan runs, each of two commands at once gets its answer, and a company stands beside the others', async () => {
  const before = readdirSync(dataDir)
  const answers = [wish, { ...wish, address: 'SELLER@tolvan.example', reset: 'other' }].map(wish =>
    askToFound(dataDir, wish),
  )
  foundWhenWanted(backend)
  expect(await Promise.all(answers)).toEqual([
    { publicUrl: '', hints: expect.arrayContaining([expect.stringContaining('demo people')]) },
    { refusal: expect.stringContaining('has an account already') },
  ])
  expect(readdirSync(dataDir)).toEqual(before)
  // As whoever got no answer does it.
  foundCompany(backend, wish)
  expect(backend.store.table(Tenants, '').find({ name: wish.name })).toHaveLength(1)

  const call = (name: string, ...args: unknown[]) => backend.live.host.call(sessionOf(), name, args)
  await call('resetPassword', 'link', 'a good password')
  await call('login', 'olga@shop.example', 'a good password')
  const olga = new Me(backend, accountOf(backend, 'olga@shop.example')!._id)
  expect(olga.colleagues()).toEqual([olga.user])
  expect(olga.find(Pipelines)).toMatchObject([{ pipe: 'Продажи' }])
})

test('a command whose wish was taken, and whose Tolvan then ended, does not wait for ever', async () => {
  const folder = join(dataDir, 'ended')
  const tolvan = openStorage(folder, openVault(vaultKey('key')))
  const answer = askToFound(folder, wish)
  for (const file of readdirSync(folder)) if (file.endsWith('.new-company')) rmSync(join(folder, file))
  tolvan.close()
  expect(await answer).toBeUndefined()
})
