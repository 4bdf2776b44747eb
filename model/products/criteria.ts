import { bound, common, contains, criterion, inCurrency, inStock, is, isOrLacks, isValue } from 'model/record/criterion'

/** All that such records can be searched by. */
export const productCriteria = {
  ...common,
  name: contains('name'),
  userId: { ...is('userId'), right: 'author' },
  currency: inCurrency('currency'),
  code: contains('code'),
  barcode: contains('barcode'),
  countFrom: { ...inStock('stores', 'start'), right: 'count' },
  countTo: { ...inStock('stores', 'end'), right: 'count' },
  store: criterion('choice', 'inStock')('stores', 'store'),
  priceFrom: bound('price', 'start'),
  priceTo: bound('price', 'end'),
  sale_priceFrom: bound('sale_price', 'start'),
  sale_priceTo: bound('sale_price', 'end'),
  buy_priceFrom: { ...bound('buyPrice', 'start'), right: 'sale_price' },
  buy_priceTo: { ...bound('buyPrice', 'end'), right: 'sale_price' },
  type: isValue('type'),
  category: is('category'),
  manufacturer: is('manufacturer'),
  supplier: is('supplier'),
  country: is('country'),
  typeOfSize: is('typeOfSize'),
  tax_type: isOrLacks('tax_type', 'none'),
}
