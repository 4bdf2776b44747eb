import { reaction } from 'mobx'
import { connection } from './connection'

/** The first script of the program has another name in each version. */
const scriptOf = (page: Document) => page.querySelector('script[type=module]')?.getAttribute('src')

let newest: string | null | undefined

/** What a newer version than the one in this tab is known by, once there is one. */
export const newerVersion = () => (newest === scriptOf(document) ? undefined : newest)

export async function lookForNewVersion() {
  const answer = await fetch('/').catch(() => undefined)
  if (answer?.ok) newest = scriptOf(new DOMParser().parseFromString(await answer.text(), 'text/html')) ?? newest
  connection.isEarlier = !!newerVersion()
}

// With a new version the back-end starts anew.
reaction(
  () => connection.isLost,
  isLost => !isLost && lookForNewVersion(),
)
