/*
 * Tests single modules of the client in a bare page, without the app or its back-end. `bring`
 * bundles a module and leaves its exports on the page's `window`, where code run by
 * `page.evaluate` calls them. The page needs its document before that, since a later navigation
 * would throw the exports away.
 */
import { fileURLToPath } from 'node:url'
import { expect, type Page, test } from '@playwright/test'
import { rolldown } from 'rolldown'

/** Gives a page what a module of the client exports, as `part`. */
async function bring(page: Page, module: string) {
  const bundle = await rolldown({
    input: fileURLToPath(new URL(`../client/${module}`, import.meta.url)),
    platform: 'browser',
    tsconfig: true,
  })
  // As an `iife` the bundle is one plain script that leaves its exports in a variable called
  // `part`. Only the first chunk is put into the page.
  const { output } = await bundle.generate({ format: 'iife', name: 'part' })
  await page.addScriptTag({ content: `${output[0].code}; window.part = part` })
}

interface EmailPart {
  framedEmail(html: string, withPictures: boolean): { page: string }
}

test('a stranger’s mail shows its words and pictures, and can do nothing', async ({ page }) => {
  // The test itself answers for this address, so no network is needed and the page still has an
  // ordinary origin.
  await page.route('https://crm.example/**', route =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
  )
  await page.goto('https://crm.example/')
  await bring(page, 'ui/framedEmail.ts')
  // Listening starts before the mail is shown, and requests of frames are reported as well, so
  // whatever the mail loads is noted here.
  const asked: string[] = []
  page.on('request', request => asked.push(request.url()))
  const clean = await page.evaluate(() => {
    // Each script in the mail would set `hit` on the parent window, so a single look at the end
    // covers them all. The style and the second link are the harmless parts that have to survive.
    const mail = `<html><head><style>p { color: rgb(1, 2, 3) }</style><base href="https://evil.example/">
      <meta http-equiv="refresh" content="0;url=https://evil.example/"></head><body onload="parent.hit = 1">
      <p>Salam</p><img src="x" onerror="parent.hit = 1"><script>parent.hit = 1</script>
      <a href="javascript:parent.hit=1">one</a> <a href="https://tea.example/">two</a>
      <form action="https://evil.example/"><input name="password"><button>Sign in</button></form>
      <svg><script>parent.hit = 1</script></svg></body></html>`
    const html = (window as never as { part: EmailPart }).part.framedEmail(mail, true).page
    const frame = document.createElement('iframe')
    // Without the sandbox that it has in the client: what it may not do must not depend on that alone.
    frame.srcdoc = html
    document.body.append(frame)
    return html
  })
  const mail = page.frameLocator('iframe')
  await expect(mail.getByText('Salam')).toHaveCSS('color', 'rgb(1, 2, 3)')
  await expect(mail.getByRole('link', { name: 'two' })).toHaveAttribute('href', 'https://tea.example/')
  await expect(mail.locator('form, input, button, script')).toHaveCount(0)
  // Looks at the markup itself, while the two checks after it look at what happened in the
  // browser: nothing ran, and nothing was fetched from there.
  expect(clean).not.toMatch(/javascript:|onerror|onload|evil/)
  expect(await page.evaluate(() => 'hit' in window)).toBe(false)
  expect(asked.filter(url => url.includes('evil'))).toEqual([])
})

test('links to numbers dial through the phone panel, wherever they stand, as long as there is one', async ({
  page,
}) => {
  // The number's text sits in a `<b>`, so the click lands on an element inside the link, and the
  // link has to be found from there.
  await page.setContent('<a href="tel:0501234567"><b>Call</b></a> <a href="#there">There</a>')
  await bring(page, 'platform/dialler.ts')
  const dialled = () => page.evaluate(() => (window as never as { dialled: string[] }).dialled)
  await page.evaluate(() => {
    const own = window as never as {
      dialled: string[]
      stop(): void
      part: { dialThrough(panel: (number: string) => void): () => void }
    }
    own.dialled = []
    // `dialThrough` returns the function that ends it, which is kept for the second half of the
    // test. The panel gets the bare number, without `tel:`.
    own.stop = own.part.dialThrough(number => own.dialled.push(number))
    // The device would dial now.
    document.addEventListener('click', event => {
      // Added after `dialThrough`, this listener sees whether the click has been taken already. If
      // not, it notes `device` and keeps the browser from following the link.
      if (!event.defaultPrevented) own.dialled.push('device')
      event.preventDefault()
    })
  })
  await page.getByText('Call').click()
  await page.getByText('There').click()
  expect(await dialled()).toEqual(['0501234567', 'device'])
  await page.evaluate(() => (window as never as { stop(): void }).stop())
  await page.getByText('Call').click()
  // Once stopped, the same link is left to the device again: the third entry is `device` and not
  // the number.
  expect(await dialled()).toEqual(['0501234567', 'device', 'device'])
})
