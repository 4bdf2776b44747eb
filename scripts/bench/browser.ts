/*
 * Starts a back-end with 10000 added contacts, drives Chromium against it and reports how long a
 * person waits for pages, cards, files and letters. Clicks come first, each round with a login of
 * its own; one more login then serves the export, the import and the typing. Clicks and letters
 * are timed by functions that run inside the page, so the talk between this process and the
 * browser is not counted. Exports and imports are timed from here, as they end with a download or
 * a button.
 */
import { type Browser, type BrowserContext, chromium, type Page } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import type { Backend } from 'backend/platform/backend'
import { startBackend } from 'backend/start'
import { ensureChromium, findChromium } from '../chromium'
import { median, report } from './figures'
import { password } from './signIn'
import { addContacts, addNotes, settings } from './surroundings'

const contactCount = 10_000
const noteCount = 200
const rounds = 5
const isFirst = ', for the first time'

/** What a person waits for. */
export async function benchBrowser() {
  await ensureChromium()
  const { backend, url, stop } = await startBackend({ ...settings, dataDir: undefined })
  addContacts(backend, contactCount)
  const browser = await chromium.launch({ executablePath: findChromium() })
  await benchClicks(backend, browser, url)
  // The rounds of clicks have closed their contexts, so the rest needs a login of its own.
  const page = await openLogin(browser, url)
  await page.locator('#submit_form').click()
  await page.locator('.contactMenu a').click()
  await benchFiles(page)
  // A page in the same context shares the cookies and local storage of this login.
  await benchTyping(page.context())
  await browser.close()
  await stop()
}

/** The login page with everything typed. */
export async function openLogin(browser: Browser, baseURL: string) {
  // A new context has its own cookies, storage and cache, so a round finds nothing that an earlier
  // one has loaded. Whoever calls this has to close it.
  const context = await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } })
  const page = await context.newPage()
  await page.goto('/login')
  await page.locator('#user').fill('demo')
  await page.locator('#password').fill(password)
  return page
}

async function benchClicks(backend: Backend, browser: Browser, url: string) {
  // The two newest contacts get the notes, as their cards are later opened from the list.
  const newest = backend.store.table(Contacts, demoTenant).page({ sort: { createdAt: -1 } }, 0, 2)
  const cardOf = ({ _id }: { _id: string }) => `tbody [href="/contact/${_id}"]`
  for (const { _id } of newest) addNotes(backend, _id, noteCount)

  // The times of all rounds are gathered under their label; a Map keeps the order of insertion, so
  // the report follows the order of the clicks.
  const times = new Map<string, number[]>()
  for (let round = 0; round < rounds; round++) {
    const page = await openLogin(browser, url)
    /** From a click until what it leads to is drawn: another page, if nothing else is said. */
    async function time(what: string, clicked: string, wanted = 'main h1:not([data-left])') {
      // Hovering and waiting for a quiet network come before the clock starts, so what the hover
      // or the last page still loads is not counted.
      await page.locator(clicked).first().hover()
      await page.waitForLoadState('networkidle')
      const taken = await page.evaluate(timeFromClick, [clicked, wanted] as const)
      times.set(what, [...(times.get(what) ?? []), taken])
    }
    await time(`the start page${isFirst}`, '#submit_form')
    // The menu can be read only now, when the start page has been drawn after the login.
    const paths = await pathsInMenu(page)
    async function timePage(path: string, note = '') {
      const link = `nav [href="${path}"]`
      // Opens one group after another until the link shows. Once it does, the remaining groups are
      // left alone, since opening another would hide it again.
      for (const group of await page.locator('nav button[aria-expanded]').all())
        if (!(await page.locator(link).first().isVisible())) await group.click()
      await time(path + note, link)
    }
    // Before, the browser has its code still to translate.
    for (const path of paths) await timePage(path, isFirst)
    // The same links in the same page, now without the note: these are the figures that are held
    // against a bound.
    for (const path of paths) await timePage(path)

    await page.locator('.companiesMenu a').click()
    await time('the card of a company', 'tbody [href^="/company/"]')
    await page.locator('.contactMenu a').click()
    await time('the card of a contact', cardOf(newest[0]!))
    await page.goBack()
    // Another contact than before, so the page has shown a card already, but not this one.
    await time('the card of the next contact', cardOf(newest[1]!))
    await page.goBack()
    // The heading may stay when the list turns its page, so this waits for a row that was not
    // there before the click.
    await time('the next page of the list', '.table-pagination [aria-current] + button', 'tbody tr:not([data-left])')
    await time('the form for a new contact', '[href="/contactadd"]')
    await page.context().close()
  }
  console.log(`From a click until it is drawn, with ${contactCount} contacts and cards of ${noteCount} notes`)
  // A label that ends with the note of a first visit gets no bound, each other one 100 ms.
  for (const [what, taken] of times) report(`  ${what}`, median(taken), 'ms', what.endsWith(isFirst) ? undefined : 100)
}

/** One group of the menu is open at a time. */
async function pathsInMenu(page: Page) {
  // The query after each click covers the whole menu and may find a path again; the set keeps it
  // once.
  const paths = new Set<string>()
  for (const group of await page.locator('nav button[aria-expanded]').all()) {
    await group.click()
    const links = page.locator('nav li a')
    for (const path of await links.evaluateAll(found => found.map(link => link.getAttribute('href')!))) paths.add(path)
  }
  return paths
}

/** Runs in the page, so that only the page and the back-end are measured. */
async function timeFromClick([clicked, wanted]: readonly [string, string]) {
  // Marks what is on the screen already. Without the mark the old heading would match the selector
  // and end the wait too early.
  for (const old of document.querySelectorAll('main h1, tbody tr')) old.setAttribute('data-left', '')
  const started = performance.now()
  document.querySelector<HTMLElement>(clicked)!.click()
  await new Promise<void>((resolve, reject) => {
    // The timer need not be cleared: rejecting a promise that has been resolved does nothing.
    setTimeout(() => reject(new Error(`${clicked} leads nowhere`)), 10_000)
    new MutationObserver((_, observer) => {
      // A new heading is not enough while a part of the page still says that it is busy.
      if (!document.querySelector(wanted) || document.querySelector('main [aria-busy=true]')) return
      observer.disconnect()
      // A frame callback runs before the browser paints and the timeout in it afterwards, so the
      // drawing is counted too.
      requestAnimationFrame(() => setTimeout(resolve))
    }).observe(document.body, { attributes: true, childList: true, subtree: true })
  })
  return performance.now() - started
}

/** Types on a phone that is six times slower than this machine. */
async function benchTyping(context: BrowserContext) {
  const page = await context.newPage()
  await page.goto('/contactadd')
  // The click gives the field the focus, by which timesOfLetters finds it.
  await page.locator('main input').first().click()
  await page.waitForLoadState('networkidle')
  const devices = await context.newCDPSession(page)
  // Set only when the page has loaded, so that the loading is not slowed down as well. The command
  // belongs to Chromium's own protocol.
  await devices.send('Emulation.setCPUThrottlingRate', { rate: 6 })
  report('A letter in the form for a contact, on a slow phone', median(await page.evaluate(timesOfLetters)), 'ms', 50)
}

/** Runs in the page: how long each letter keeps it busy. */
async function timesOfLetters() {
  const field = document.activeElement as HTMLInputElement
  // A UI library may put a setter of its own on the element and then ignore an input event whose
  // value it has seen already. The setter of the prototype goes past it.
  const { set } = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!
  const times: number[] = []
  while (times.length < 30) {
    const started = performance.now()
    set!.call(field, `${field.value}a`)
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
    // What the letter changes is drawn before.
    await Promise.resolve()
    // Asking for a size forces the browser to work out styles and layout at once, so their cost
    // falls within the measured time.
    document.body.getBoundingClientRect()
    times.push(performance.now() - started)
    // The pause lies outside the measured time and lets the browser paint before the next letter.
    await new Promise(resolve => setTimeout(resolve, 30))
  }
  return times
}

async function benchFiles(page: Page) {
  const dialog = page.getByRole('dialog')
  /** The time from the press of its button until that is there. */
  async function timeUntil(button: string, wait: () => Promise<unknown>) {
    const started = performance.now()
    // The wait is set up before the click, or a quick download could come before anybody listens
    // for it.
    await Promise.all([wait(), dialog.getByRole('button', { name: button, exact: true }).click()])
    return performance.now() - started
  }
  await page.locator('#export').click()
  report('An export of 500 contacts', await timeUntil('Export', () => page.waitForEvent('download')), 'ms')

  await page.locator('#import').click()
  const lines = Array.from({ length: 10_000 }, (_, index) => `Person ${index};050 ${index};person${index}@mail.example`)
  const buffer = Buffer.from(['Name;Phone;Mail', ...lines].join('\n'))
  await dialog.locator('[type=file]').setInputFiles({ name: 'people.csv', mimeType: 'text/csv', buffer })
  for (const [column, target] of [
    ['Name', 'Contact name and surname'],
    ['Phone', 'Mobile phone'],
    ['Mail', 'Private'],
  ])
    await dialog.getByLabel(`: ${column}`).selectOption(target!)
  // The import is over when this button shows. It may take two minutes, more than Playwright waits
  // by default.
  const imported = () => dialog.locator('#okImport').waitFor({ timeout: 120_000 })
  report('An import of 10000 contacts', await timeUntil('Import', imported), 'ms')
}
