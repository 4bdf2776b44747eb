/*
 * Opens a live connection to a back-end and hands it over once the login has been answered, so
 * that a caller can start its clock right away.
 */
import { Collection } from 'live/client/Collection'
import { Connection } from 'live/client/Connection'
import { WebSocket } from 'ws'

export const password = 'bench'

/** Signs somebody in, as a browser does that is opened anew. */
export async function signIn(url: string, username: string) {
  Object.assign(globalThis, { WebSocket })
  const collections = new Map<string, Collection>()
  const connection = new Connection({
    url: `${url.replace('http', 'ws')}/live`,
    // A name keeps the collection that it got at first.
    collection: name => collections.get(name) ?? collections.set(name, new Collection()).get(name)!,
  })
  await connection.call('login', [username, password])
  return connection
}
