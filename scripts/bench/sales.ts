/*
 * Measures how long a running back-end takes to win a deal with many product lines and to open it
 * again. The records are prepared in this process first, in a folder of their own, and a separate
 * server then starts over that folder. Through one signed-in connection the same deal goes back
 * and forth twenty times, and the median of each direction is reported.
 */
import { join } from 'node:path'
import { Deals, Offers } from 'backend/deals/kinds'
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { Backend } from 'backend/platform/backend'
import { Products } from 'backend/products/kinds'
import { rules } from 'backend/rules'
import { OfferRecord } from 'model/deals/offers'
import { clean } from 'model/platform/schema'
import { offerablesOf, placesOf } from 'model/products/offerable'
import { median, report } from './figures'
import { backendFile, end, start } from './processes'
import { signIn } from './signIn'
import { folder, settings } from './surroundings'

const lineCount = 50

/** How long it takes to win a deal that takes many goods out of their stores, and to open it again. */
export async function benchSales() {
  const dataDir = join(folder, 'sales')
  const backend = new Backend({ ...settings, dataDir }, rules)
  await foundDemoCompany(backend)
  const deal = addSale(backend)
  // The records are let go here, since the server started next opens the same folder.
  backend.store.close()

  const { child: server, line: url } = await start(backendFile, [], /http\S+/, dataDir)
  const seller = await signIn(url, 'demo')
  const times: Record<string, number[]> = { won: [], reopened: [] }
  // Each round ends with the deal open again, so the next one can win it anew.
  for (let round = 0; round < 20; round++) {
    for (const [what, name, answer] of [
      ['won', 'changeLeadStatusCompleted', new Date()],
      ['reopened', 'changeLeadStatusBack', true],
    ] as const) {
      const started = performance.now()
      await seller.call(name, [deal, answer])
      times[what]!.push(performance.now() - started)
    }
  }
  for (const [what, taken] of Object.entries(times))
    report(`A deal with ${lineCount} lines is ${what}`, median(taken), 'ms', 50)
  seller.close()
  await end(server)
}

function addSale({ store }: Backend): string {
  const [deal] = store.table(Deals, demoTenant).find({ status: null })
  const products = store
    .table(Products, demoTenant)
    .find()
    .flatMap(offerablesOf)
    .flatMap(item => {
      // Only the first place of an item is used, and items without one are left out.
      const [place] = placesOf(item)
      return place ? [{ ...item, store: place.store, count: 1 }] : []
    })
    .slice(0, lineCount)
  // With fewer lines, the figure would not be for the number that its label names.
  if (products.length < lineCount) throw new Error('The demo company sells too little')
  const offer = clean(OfferRecord, { name: 'Bench', lead: deal!._id, products })
  store.database.transaction(() => store.database.put(store.table(Offers, demoTenant), offer))
  return deal!._id
}
