import { Branches, Stores } from 'backend/organisation/kinds'
import { answers, feeds } from 'backend/platform/answers'
import type { Kind } from 'backend/platform/kinds'
import { checkLinks, isOfOpenDeal } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { Products } from 'backend/products/kinds'
import { onSale, productOf } from 'backend/products/stock'
import { happened } from 'backend/record/happened'
import { Taxes } from 'backend/record/kinds'
import { store } from 'backend/record/newRecords'
import { mustBeOpen } from 'backend/staged/staged'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import type { Document } from 'live/selector'
import { canEdit, editablePart, isHidden, visiblePart } from 'model/accounts/rights'
import { mergedLines } from 'model/deals/mergedLines'
import { endsInTime, type NewOffer, type OfferRow, offerMethods, offerPublications } from 'model/deals/offerMethods'
import { isForeign, type OfferItem, OfferRecord, offerInForce, offerTotal } from 'model/deals/offers'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { branchOf, lineKey, offerablesOf, placesOf } from 'model/products/offerable'
import { Deals, Offers } from './kinds'
import { placeNames, visiblePaper } from './papers'
import { followOffers } from './sale'

export const offerAnswers = answers(offerMethods, {
  'add.offer'(me, offer) {
    const isNew = !me.table(Offers).get(offer._id)
    addOffer(me, offer)
    return !isNew || tell(me, offer.lead)
  },
  'edit.offer'(me, id, changes, seen) {
    const { rights } = me.needs('offers', 'edit')
    const stored = me.wants(Offers, id)
    const deal = openDeal(me, stored.lead)
    const allowed = editablePart(rights, 'offers', changes)
    // Lines come back whole, so who does not see all of them cannot change them.
    if (!placeFields.every(field => canEdit(rights, 'offers', field))) delete allowed.products
    if (allowed.products && seen) allowed.products = withOthers(me, stored, seen, allowed.products)
    const offer = { ...stored, ...allowed }
    if ((allowed.startDate || allowed.validDate) && !endsInTime(offer)) throw new CallError('offer.endsBeforeStart')
    // A form sends one currency: a colleague has chosen another one, or added a line in the one before.
    if (seen && hasForeign(offer)) throw changedMeanwhile(me, stored)
    checkLinks(me, Offers, allowed, stored)
    me.change(Offers, id, counted(me, offer, stored))
    followOffers(me, deal._id)
    return tell(me, deal._id)
  },
  'delete.offer'(me, id) {
    const { lead } = me.needs('offers', 'delete').wants(Offers, id)
    openDeal(me, lead)
    me.remove(Offers, id)
    followOffers(me, lead)
    return tell(me, lead)
  },
})

export const offerFeeds = feeds(offerPublications, {
  leadOffers: (me, dealId, index) => ({
    offers: offersOf(me.needs('offers', 'show'), dealId)
      .filter((_, place) => index === undefined || place === index)
      .map(offer => visibleOffer(me, offer)),
  }),
})

/** The offers of a deal that the person sees, the newest first. */
export const offersOf = (me: Me, dealId: string) =>
  me.can('deals', 'show') && me.get(Deals, dealId)
    ? me.lookUp(Offers, 'lead', dealId).sort((a, b) => b.createdAt.getTime() - a.createdAt.getTime())
    : []

/** A form that is sent twice makes one offer. The deal must be open, one that is just being made too. */
export function addOffer(me: Me, form: NewOffer) {
  const deal = openDeal(me.needs('offers', 'add'), form.lead)
  const known = me.table(Offers).get(form._id)
  // It stays with its deal, which may be won by now.
  if (known && known.lead !== deal._id) throw new CallError(TolvanErrorReasons.duplicateKey)
  // The newest one holds, also where the clock of this machine was put back since the last one.
  const last = offerInForce(me.table(Offers).lookUp('lead', deal._id))?.createdAt.getTime() ?? 0
  const createdAt = known?.createdAt ?? new Date(Math.max(Date.now(), last + 1))
  store(me, Offers, counted(me, clean(OfferRecord, { ...form, groupId: deal.groupId, createdAt }), known))
  followOffers(me, deal._id)
}

/** Whoever has touched the same line as a colleague is told before he takes its place. */
function withOthers(me: Me, stored: OfferRecord, seen: readonly OfferItem[], sent: readonly OfferItem[]) {
  const placed = sent.map(line => withPlace(me, line))
  const merged = mergedLines(stored.products, seen, placed)
  if (merged.some(({ theirs }) => theirs !== undefined)) throw changedMeanwhile(me, stored)
  return merged.map(({ line }) => line)
}

const changedMeanwhile = (me: Me, stored: OfferRecord) =>
  new CallError(TolvanErrorReasons.offerChanged(stored.products, visibleOffer(me, stored).currency))

const hasForeign = (offer: OfferRecord) => offer.products.some(line => isForeign(line, offer))

function tell(me: Me, dealId: string): true {
  happened(me, { type: 'lead', action: 'edit_offer', record: me.wants(Deals, dealId) })
  return true
}

const placeFields = ['branch', 'store']

function visibleOffer(me: Me, offer: OfferRecord): OfferRow {
  const hidden = placeFields.filter(field => isHidden(me.rights, 'offers', field))
  const { products, ...seen } = visiblePart(me.rights, 'offers', offer) as Partial<OfferRecord> & OfferRow
  const visibleLine = (line: OfferItem) => {
    const shown = Object.fromEntries(Object.entries(line).filter(([field]) => !hidden.includes(field))) as OfferItem
    return { ...shown, ...placeNames(me, offer.lead, shown) }
  }
  return {
    ...seen,
    ...(products && { products: products.map(visibleLine) }),
    paper: visiblePaper(me, offer.lead),
  }
}

const openDeal = (me: Me, id: string) => mustBeOpen(me.needs('deals', 'show'), 'deal', id)

/** With its total, which nobody can type, and without new lines of products that the person does not see. */
function counted(me: Me, offer: OfferRecord, before?: OfferRecord): OfferRecord {
  const known = new Set(before?.products.map(productOf))
  const isHiddenFrom = (id: string) => !known.has(id) && me.table(Products).get(id) && !me.get(Products, id)
  if (offer.products.map(productOf).some(isHiddenFrom)) throw new CallError(TolvanErrorReasons.noObjectFound)
  if (hasForeign(offer)) throw new CallError('differentCurrencyProduct')
  const total = offerTotal(offer)
  if (!OfferRecord.shape.total.safeParse(total).success) throw new CallError(TolvanErrorReasons.invalidObject)
  return { ...offer, total, products: offer.products.map(line => withRate(me, withPlace(me, line))) }
}

/** Whoever does not know how high a tax is gets it as it is today. */
const withRate = (me: Me, line: OfferItem): OfferItem => ({
  ...line,
  percent: line.tax_type ? (line.percent ?? me.get(Taxes, line.tax_type)?.percent) : undefined,
})

/** Who may not see the stock sends lines without a store, and they could never be sold. */
function withPlace(me: Me, line: OfferItem): OfferItem {
  const product = line.store ? undefined : me.table(Products).get(productOf(line))
  const item = product && offerablesOf(onSale(me, product)).find(each => lineKey(each) === lineKey(line))
  const [place] = item ? placesOf(item) : []
  return place ? { ...line, store: place.store, branch: branchOf(me.find(Branches), place.store) } : line
}

/** Where a store or a branch is gone, open deals take the goods from another place, if there is one. */
export function replaceGonePlaces(me: Me, offers: readonly OfferRecord[]): true {
  const there = (kind: Kind<Document>, id = '') => me.table(kind).get(id)?._id
  for (const offer of offers.filter(each => isOfOpenDeal(me, each))) {
    const products = offer.products.map(line =>
      withPlace(me, { ...line, store: there(Stores, line.store), branch: there(Branches, line.branch) }),
    )
    if (!isSame(products, offer.products)) me.backend.store.database.put(me.table(Offers), { ...offer, products })
  }
  return true
}
