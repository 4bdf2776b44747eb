import { resolve } from 'node:path'
import { rolldown } from 'rolldown'

/** Scripts for the pages of other sites, by the addresses that stand there and never change. */
const scripts = {
  'callback/js/install.js': 'client/sites/callbackWidget.ts',
  'webforms.min.js': 'client/sites/webForms.ts',
}

/** Each becomes one file that needs no other and leaves no names in the page. */
export async function writeForeignScripts() {
  for (const [address, input] of Object.entries(scripts)) {
    const script = await rolldown({ input, platform: 'browser', tsconfig: true })
    const file = resolve(process.env.CLIENT_DIR || 'dist/client', address)
    await script.write({ file, format: 'iife', minify: true })
  }
}
