import type { Me } from 'backend/platform/me'
import { settleSale } from 'backend/products/stock'
import { Deals, Offers } from './kinds'
import { replaceGonePlaces } from './offers'
import { settlePaper } from './papers'

/** Brings the stock and the papers in line with a deal that was closed or reopened. */
export function settleDeal(me: Me, id: string): true {
  settleSale(me, me.wants(Deals, id))
  settlePaper(me, id)
  return replaceGonePlaces(me, me.table(Offers).lookUp('lead', id))
}
