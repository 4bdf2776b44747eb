import { loadEnglish } from 'client/platform/texts'

/** What stands around the pages, and the texts. Somebody who has yet to sign in can do without either. */
export async function loadFrame() {
  const [frame] = await Promise.all([import('./Layout'), loadEnglish()])
  return frame
}
