import { Session } from 'live/server/LiveServer'
import { type ModuleName, modules } from 'model/accounts/rights'
import { newId } from 'model/platform/ids'
import type { z } from 'zod'
import { foundDemoCompany } from './demo/company'
import { demoTenant } from './demo/people'
import { Backend } from './platform/backend'
import { UserGroups } from './platform/kinds'
import { Me } from './platform/me'
import type { Settings } from './platform/settings'
import type { Person } from './platform/visitor'
import { rules } from './rules'

/** For tests: the demo company in memory, and its people as they come through the socket, each by his user name. */
export async function openDemo(settings: Partial<Settings> = {}) {
  const usual = { port: 0, host: '127.0.0.1', clientDir: '', demoPassword: 'unused', mailFrom: '' }
  const backend = new Backend({ ...usual, ...settings }, rules)
  await foundDemoCompany(backend)
  const { host } = backend.live
  // Tests share what is counted against an address.
  const address = newId()

  function sessionOf(username?: string) {
    const session = new Session<Person>(host, { readyState: 0, OPEN: 1 } as never, address)
    if (username) session.person = { userId: `demoUser${username}`, token: '' }
    return session
  }

  /** Takes rights from a user group: to do something with these records, or to see fields of theirs. */
  function refuse(groupId: string, module: ModuleName, ...names: string[]) {
    const groups = backend.store.table(UserGroups, demoTenant)
    const group = structuredClone(groups.get(groupId)!)
    const { actions, fields = {} } = group.access.find(({ type }) => type === modules[module])!
    for (const name of names) (name in actions ? actions : fields)[name] = 0
    backend.store.database.transaction(() => backend.store.database.put(groups, group))
  }

  return {
    backend,
    refuse,
    /** Without a name, that of a visitor who has not signed in. */
    sessionOf,
    personOf: (username: string) => new Me(backend, `demoUser${username}`),
    callAs: (username: string, name: string, ...args: unknown[]) => host.call(sessionOf(username), name, args),
    publishTo: (username: string, name: string, ...args: unknown[]) => host.publish(sessionOf(username), name, args),
  }
}

/** An argument that its schema takes, as far as that can be told from outside; wherever it has a text, it is this one. */
export function madeUp(schema: z.core.$ZodType, text: string): unknown {
  const inside = (part: z.core.$ZodType) => madeUp(part, text)
  const { def } = (schema as z.core.$ZodTypes)._zod
  switch (def.type) {
    case 'string':
      return text
    case 'number':
      return 1
    case 'boolean':
      return true
    case 'date':
      return new Date()
    case 'literal':
      return def.values[0]
    case 'enum':
      return Object.values(def.entries)[0]
    case 'array':
      return [inside(def.element)]
    case 'tuple':
      return def.items.map(inside)
    case 'union':
      return inside(def.options[0]!)
    case 'object':
      return Object.fromEntries(Object.entries(def.shape).map(([name, field]) => [name, inside(field)]))
    case 'pipe':
      return inside(def.out)
    case 'lazy':
      return inside(def.getter())
    case 'record':
      return {}
    case 'optional':
    case 'nullable':
    case 'default':
    case 'catch':
    case 'nonoptional':
    case 'readonly':
      return inside(def.innerType)
    default:
      return text
  }
}
