/*
 * These tests run the text table without a browser or server: `fetch` answers with a small Russian
 * table and `document` is a bare object. Each test gets a fresh copy of the module with English
 * loaded, then reads texts through `t` or `textOf`, before and after a switch of language. Two of
 * them also watch through mobx that readers are told of a change.
 */
import dayjs from 'dayjs'
import { autorun, reaction } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const russian = {
  deletedContacts_one: 'Удалён __count__ контакт',
  deletedContacts_few: 'Удалено __count__ контакта',
  deletedContacts_many: 'Удалено __count__ контактов',
  contact: { qeyd_redakte: 'Изменено', qeyd_redakte_female: 'Изменила __name__' },
}
let texts: typeof import('./texts')

beforeEach(async () => {
  vi.stubGlobal('document', { documentElement: {} })
  vi.stubGlobal('fetch', async () => Response.json(russian))
  // The module keeps its table, the shown language and its requests at top level. Without the
  // reset, Russian fetched by one test would already be there in the next.
  vi.resetModules()
  texts = await import('./texts')
  await texts.loadEnglish()
})

// Other tests run in this thread, too.
afterEach(() => {
  dayjs.locale('en')
  vi.unstubAllGlobals()
})

test('what a page says before all of English is there is drawn as soon as it has come', async () => {
  // This second copy has not loaded all of English, so the first reading gives the key and itself
  // starts the loading.
  vi.resetModules()
  const { t } = await import('./texts')
  const seen: string[] = []
  const stop = autorun(() => seen.push(t('contact.qeyd_elave')))
  await vi.waitFor(() => expect(seen).toEqual(['contact.qeyd_elave', 'Note added']), 100_000)
  stop()
})

test('places are filled, whatever the values hold', () => {
  const { t, textOf } = texts
  // `$&` is a pattern in string replacement and `__teyinati__` looks like a place; both must come
  // out as they went in.
  expect(t('task.notifyTaskLead', { nameTask: 'Call $& __teyinati__', teyinati: '<b>%s</b>' })).toBe(
    'Call $& __teyinati__ task assigned to deal named <b>%s</b>',
  )
  expect(textOf('made at %s for %s', '%s', 2)).toBe('made at %s for 2')
})

test('a text has the form for a man or a woman where the language has one', async () => {
  await texts.showLanguage('ru')
  const say = (gender?: 'male' | 'female') => texts.textOf('contact.qeyd_redakte', { gender, name: 'Айсель' })
  // Russian has no `qeyd_redakte_male`, so a man gets the plain form.
  expect([say('female'), say('male'), say()]).toEqual(['Изменила Айсель', 'Изменено', 'Изменено'])
})

test('a missing text is shown in English, then as its key', async () => {
  await texts.showLanguage('ru')
  expect(texts.t('contact.qeyd_elave')).toBe('Note added')
  // `task` is a branch of the table and not a text, so its key comes back.
  expect(texts.textOf('task')).toBe('task')
  expect(texts.textOf('no.such key')).toBe('no.such key')
})

test('texts follow a switch once they have arrived, in their own plural forms', async () => {
  const { language, setLanguage, showLanguage, t } = texts
  const gone = (count: number) => t('deletedContacts', { count })
  const seen: string[] = []
  // A reaction does not report its first value, so `seen` holds changes alone.
  const stop = reaction(
    () => gone(3),
    text => seen.push(text),
  )
  expect([gone(1), gone(3)]).toEqual(['1 contact deleted', '3 contacts deleted'])

  const arrived = setLanguage('ru')
  // The language changes at once, while the texts stay English until the request has ended.
  expect([language.current, gone(3)]).toEqual(['ru', '3 contacts deleted'])
  await arrived
  expect([gone(1), gone(3), gone(5)]).toEqual(['Удалён 1 контакт', 'Удалено 3 контакта', 'Удалено 5 контактов'])
  expect(t('deletedContacts', { count: 3, lng: 'en' })).toBe('3 contacts deleted')

  await showLanguage('en')
  expect(seen).toEqual(['Удалено 3 контакта', '3 contacts deleted'])
  stop()
})

test('texts that did not arrive are asked for again', async () => {
  const { showLanguage, t } = texts
  vi.stubGlobal('fetch', async () => new Response('', { status: 503 }))
  await showLanguage('ru')
  expect(t('deletedContacts', { count: 3 })).toBe('3 contacts deleted')
  vi.stubGlobal('fetch', async () => Response.json(russian))
  // The failed request was forgotten; were it kept, this call would not fetch again.
  await showLanguage('ru')
  expect(t('deletedContacts', { count: 3 })).toBe('Удалено 3 контакта')
})
