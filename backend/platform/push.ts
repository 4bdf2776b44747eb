import type { PushAddress } from 'model/accounts/accounts'
import type { Backend } from './backend'
import { Logins, PushKeys, Users } from './kinds'
import { isExpired } from './logins'
import { askOutside } from './mayReach'
import { Turns } from './turns'

/** What somebody reads on his device. A click opens the page behind it. */
interface PushMessage {
  id: string
  text: string
  link?: string
}

/** For a change of very many records, the line is as long as it has to be. */
const turns = new Turns(10, 100_000)
/** A device that was off for more seconds gets nothing old. */
const keptFor = 2 * 86_400

/** Made when a browser first asks. With other keys, the addresses of all browsers would be worth nothing. */
export async function pushKeys({ store }: Backend) {
  const { generateVAPIDKeys } = await import('web-push')
  const keys = store.table(PushKeys, '')
  return (
    keys.get('own') ??
    store.database.transaction(() => {
      const made = { _id: 'own', ...generateVAPIDKeys() }
      store.database.put(keys, made)
      return made
    })
  )
}

/** Tells somebody on every device where he is signed in and Tolvan is closed, unless he wants no such messages. */
export async function push(backend: Backend, userId: string, write: () => Promise<PushMessage>) {
  const addresses = addressesOf(backend, userId)
  if (addresses.length === 0) return
  const message = JSON.stringify(await write())
  await Promise.all(addresses.map(address => turns.take(userId, () => send(backend, address, message))))
}

function addressesOf({ store, live }: Backend, userId: string): PushAddress[] {
  const user = store.table(Users, '').get(userId)
  if (!user?.profile.isActive || !user.settings.notifications.push) return []
  const { sessions = [] } = store.table(Logins, '').get(userId) ?? {}
  const reached = sessions.filter(login => login.playerIds?.web && !isExpired(login))
  const open = new Set(reached.length > 0 ? [...live.sessions].map(({ person }) => person?.token) : [])
  return reached.flatMap(({ token, playerIds }) => (open.has(token) ? [] : (playerIds?.web ?? [])))
}

async function send(backend: Backend, address: PushAddress, message: string) {
  const { generateRequestDetails } = await import('web-push')
  const { publicKey, privateKey } = await pushKeys(backend)
  const { publicUrl } = backend
  // Push services want to know whom to write to when something goes wrong.
  const subject = publicUrl.startsWith('https:') ? publicUrl : 'mailto:admin@localhost'
  const { endpoint, method, headers, body } = generateRequestDetails(address, message, {
    vapidDetails: { subject, publicKey, privateKey },
    TTL: keptFor,
  })
  const { status } = await askOutside(backend, endpoint, { method, headers, body })
  if (status === 404 || status === 410) backend.store.database.transaction(() => forgetAddress(backend, endpoint))
  else if (status >= 300) throw new Error(`The push service at ${new URL(endpoint).host} answers ${status}`)
}

/** No message goes to this browser any more. */
export function forgetAddress({ store }: Backend, endpoint: string) {
  const logins = store.table(Logins, '')
  for (const login of logins.lookUp('sessions.playerIds.web.endpoint', endpoint)) {
    const sessions = login.sessions.map(one =>
      one.playerIds?.web?.endpoint === endpoint ? { ...one, playerIds: undefined } : one,
    )
    store.database.put(logins, { ...login, sessions })
  }
}
