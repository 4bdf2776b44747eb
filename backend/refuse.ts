import { type ModuleName, modules } from 'model/accounts/rights'
import { demoTenant } from './demo/people'
import type { Backend } from './platform/backend'
import { UserGroups } from './platform/kinds'

/** For tests: takes rights from a user group, to do something with these records or to see fields of theirs. */
export function refuse({ store }: Backend, groupId: string, module: ModuleName, ...names: string[]) {
  const groups = store.table(UserGroups, demoTenant)
  const group = structuredClone(groups.get(groupId)!)
  const { actions, fields = {} } = group.access.find(({ type }) => type === modules[module])!
  for (const name of names) (name in actions ? actions : fields)[name] = 0
  store.database.transaction(() => store.database.put(groups, group))
}
