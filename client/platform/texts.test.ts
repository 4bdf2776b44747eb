import { readdirSync } from 'node:fs'
import { reaction } from 'mobx'
import { english } from 'texts/english'
import { beforeEach, expect, test, vi } from 'vitest'

const russian = {
  dashboard: { sozlesme_one: '__count__ сделка', sozlesme_few: '__count__ сделки', sozlesme_many: '__count__ сделок' },
}
let texts: typeof import('./texts')

beforeEach(async () => {
  vi.stubGlobal('document', { documentElement: {} })
  vi.stubGlobal('fetch', async () => Response.json(russian))
  vi.resetModules()
  texts = await import('./texts')
})

test('places are filled, whatever the values hold', () => {
  const { t, textOf } = texts
  expect(t('task.notifyTaskLead', { nameTask: 'Call $& __teyinati__', teyinati: '<b>%s</b>' })).toBe(
    'Call $& __teyinati__ task assigned to deal named <b>%s</b>',
  )
  expect(textOf('made at %s for %s', '%s', 2)).toBe('made at %s for 2')
})

test('a missing text is shown in English, then as its key', async () => {
  await texts.showLanguage('ru')
  expect(texts.t('task.taskEdited')).toBe('Task updated')
  expect(texts.textOf('task')).toBe('task')
  expect(texts.textOf('no.such key')).toBe('no.such key')
})

test('texts follow a switch once they have arrived, in their own plural forms', async () => {
  const { language, setLanguage, showLanguage, t } = texts
  const deals = (count: number) => t('dashboard.sozlesme', { count })
  const seen: string[] = []
  const stop = reaction(
    () => deals(3),
    text => seen.push(text),
  )
  expect([deals(1), deals(3)]).toEqual(['1 deal', '3 deals'])

  const arrived = setLanguage('ru')
  expect([language.current, deals(3)]).toEqual(['ru', '3 deals'])
  await arrived
  expect([deals(1), deals(3), deals(5)]).toEqual(['1 сделка', '3 сделки', '5 сделок'])
  expect(t('dashboard.sozlesme', { count: 3, lng: 'en' })).toBe('3 deals')

  await showLanguage('en')
  expect(seen).toEqual(['3 сделки', '3 deals'])
  stop()
})

test('texts that did not arrive are asked for again', async () => {
  const { showLanguage, t } = texts
  vi.stubGlobal('fetch', async () => new Response('', { status: 503 }))
  await showLanguage('ru')
  expect(t('dashboard.sozlesme', { count: 3 })).toBe('3 deals')
  vi.stubGlobal('fetch', async () => Response.json(russian))
  await showLanguage('ru')
  expect(t('dashboard.sozlesme', { count: 3 })).toBe('3 сделки')
})

test('every English file is part of the table', () => {
  const files = readdirSync('texts/en').map(file => file.replace('.json', ''))
  expect(files.filter(name => name !== 'root' && !(name in english))).toEqual([])
})
