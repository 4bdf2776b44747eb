/*
 * Builds the search form for products from one ordered list of controls. A control names its field
 * and, where needed, the source of its options, the hosts it appears in and how its input is read.
 * Ranges have two input names, and for counts and prices a read function gathers both ends:
 * wholeIn for the count, numberIn for the prices.
 */
import { group, own } from 'client/record/search/commonControls'
import { choice, days, from, numberIn, numbers, searchForm, tags, text, wholeIn } from 'client/record/search/controls'

/**
 * Store and tags are declared twice with the same field, since their options differ by host. The
 * hosts of such a pair must not overlap, or one form would get the field twice: store has page and
 * panel against dialog, tags has panel against page and dialog.
 */
export const productSearch = searchForm('product', [
  choice('store', 'store_select', 'branch_and_store', {
    from: 'store',
    prompt: ['', 'choose_branch_and_store'],
    absent: {},
    hosts: ['page', 'panel'],
  }),
  // There the quantities are those of the chosen store.
  choice('store', 'store_select', 'branch_and_store', { from: 'store', absent: {}, hosts: ['dialog'] }),
  text('name', 'productName', 'product.name'),
  choice('type', 'select_type', 'product.group', {
    prompt: ['', 'product.chooseType'],
    entries: [
      ['0', 'product.service'],
      ['1', 'product.item'],
    ],
    // The options are keyed by the texts '0' and '1', so the held value goes through numberIn
    // before it is searched as type.
    read: held => ({ type: numberIn(held) }),
  }),
  tags('tagIds', 'tags', 'product.teq', { hosts: ['panel'] }),
  tags('tagIds', 'tags', 'product.teq', { maxLength: 20, hosts: ['page', 'dialog'] }),
  choice('category', 'select_category', 'product.category', {
    from: 'productCategory',
    prompt: ['', 'product.chooseCategory'],
  }),
  numbers('countFrom', 'count', 'product.count', {
    names: ['countFrom', 'countTo'],
    read: from('countFrom', 'countTo', wholeIn),
  }),
  numbers('priceFrom', 'price', 'product.qiymet', {
    names: ['priceFrom', 'priceTo'],
    read: from('priceFrom', 'priceTo', numberIn),
  }),
  choice('tax_type', 'tax_type', 'product.vergi_novu', {
    from: 'tax',
    prompt: ['', 'chooseTaxType'],
    entries: [['none', 'product.vergisiz']],
  }),
  days('createdAt', 'product_createdAt', 'contact.createdAt', {
    names: ['product_createdAtStart', 'product_createdAtEnd'],
  }),
  numbers('sale_priceFrom', 'sale_price', 'product.satis_qiymeti', {
    names: ['sale_priceFrom', 'sale_priceTo'],
    read: from('sale_priceFrom', 'sale_priceTo', numberIn),
  }),
  numbers('buy_priceFrom', 'buy_price', 'buyPrice', {
    names: ['buy_priceFrom', 'buy_priceTo'],
    read: from('buy_priceFrom', 'buy_priceTo', numberIn),
  }),
  text('code', 'product_code', 'productCode'),
  text('barcode', 'barcode', 'product.barcode'),
  choice('groupId', 'userCategory', 'lead.kimgorebiler', group),
  choice('manufacturer', 'manufacturer', 'product_manufacturer', {
    from: 'manufacturer',
    prompt: ['', 'choose_manufacturer'],
    absent: {},
  }),
  choice('supplier', 'supplier', 'supplier', { from: 'supplier', prompt: ['', 'choose_supplier'], absent: {} }),
  choice('country', 'country', 'product_country', { from: 'country', prompt: ['', 'choose_country'], absent: {} }),
  own,
])
