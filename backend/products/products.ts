/*
 * Answers the calls and feeds about products: the calls check, change, delete, count and export
 * them, the feeds give lists, a card, the stock history and what can be offered. Stored products
 * reach the screen by two roads. The list and the export share one row builder, which puts names
 * where the record has ids. The pickers and the offered stock go through onSale first, so a store
 * that is switched off does not look as if it sold anything. The feeds written out here check
 * rights themselves: some refuse the call, others leave out what the person may not see.
 */
import { Deals } from 'backend/deals/kinds'
import { forgetFiles } from 'backend/files/files'
import { Stores, Suppliers } from 'backend/organisation/kinds'
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import { Countries, Currencies } from 'backend/platform/kinds'
import { forbidden, type Me } from 'backend/platform/me'
import { textIn } from 'backend/platform/texts'
import { openRecord } from 'backend/record/cards'
import { exportOf } from 'backend/record/exports'
import { Former, Manufacturers, ProductCategories, ProductOptions, Taxes } from 'backend/record/kinds'
import { countOf, pageOf, type RecordList } from 'backend/record/lists'
import { isNameOf, mostSuggestions, suggestions } from 'backend/record/pickers'
import { removeRecord } from 'backend/record/removal'
import { commonCells } from 'backend/record/rows'
import { searchTest } from 'backend/record/search'
import type { Document } from 'live/selector'
import { isHidden, visiblePart } from 'model/accounts/rights'
import { askedPage } from 'model/platform/pages'
import { partOf } from 'model/platform/schema'
import { productFieldKeys } from 'model/products/kind'
import {
  type MovementRow,
  OfferedProduct,
  ProductNameRow,
  type ProductRow,
  productMethods,
  productPublications,
} from 'model/products/productMethods'
import type { ProductRecord, ProductVariant, StockMovement } from 'model/products/products'
import { stockByStore, totalOf } from 'model/products/stock'
import { variantName } from 'model/products/variants'
import { addProduct, editProduct, isBarcodeTaken, removePicture } from './forms'
import { Products, StockMovements } from './kinds'
import { onSale } from './stock'

/**
 * These fields hold ids, so sorting by them needs the name behind the id. The name of a country
 * depends on the language, hence a path that is built from it.
 */
const productList: RecordList<'product', ProductRow> = {
  kind: 'product',
  sortedByName: {
    category: [ProductCategories, 'name'],
    currency: [Currencies, 'name'],
    country: [Countries, language => `i18n.${language}.name`],
    manufacturer: [Manufacturers, 'name'],
    supplier: [Suppliers, 'name'],
  },
  // Puts names in place of ids. A name that is not found leaves its field undefined, and the row
  // stays.
  row(product, names) {
    const { name, description, type, code, barcode, price, sale_price, lowSalePrice } = product
    const { multiVariant, variants, images, count, createdAt } = product
    // A service (type 0) without variants lists its stores by name alone, and so does a product
    // whose total is undefined. A service with variants keeps its counts.
    const showsCounts = count !== undefined && (type !== 0 || multiVariant)
    return {
      ...commonCells({ ...product, author: product.userId }, names),
      name,
      description,
      type,
      code,
      barcode,
      price,
      sale_price,
      lowSalePrice,
      multiVariant,
      images,
      count,
      createdAt,
      category: names.of(ProductCategories, product.category)?.name,
      currency: names.of(Currencies, product.currency)?.name,
      buyCurrency: names.of(Currencies, product.buyCurrency)?.name,
      country: names.country(product.country),
      manufacturer: names.of(Manufacturers, product.manufacturer)?.name,
      supplier: names.of(Suppliers, product.supplier)?.name,
      tax_type: names.of(Taxes, product.tax_type)?.name,
      variantsCount: (multiVariant && variants?.length) || 0,
      stores: stockByStore(product).flatMap(({ store, count }) => {
        // An empty array adds nothing in flatMap, so a store whose name is not found drops out of
        // the row.
        const found = names.of(Stores, store)
        return found ? { name: found.name, count: showsCounts ? count : undefined } : []
      }),
    }
  },
}

/** The same rows for a file, which has to say all in words. */
function readableList(me: Me): RecordList<'product', Document & Record<string, unknown>> {
  const say = textIn(me.user.profile.language)
  return {
    ...productList,
    // Starts from the row of the list, so that names and counts agree in both. Type, stores and
    // author are taken out because they are written anew: a store with 4 pieces becomes its name,
    // then the word for count and 4 in brackets, while one without a count stays a bare name.
    row(product, names) {
      const { type, stores, author, ...row } = productList.row(product, names)
      // One store that sells the product is enough. A missing list counts as active; an empty one
      // does not, since some() finds nothing in it.
      const isActive = product.stores?.some(({ active }) => active) ?? true
      return {
        ...row,
        userId: author,
        type: type === undefined ? '' : say(type === 0 ? 'product.service' : 'product.item'),
        is_active: say(isActive ? 'product.statusActive' : 'product.statusInactive'),
        stores: stores?.map(({ name, count }) => (count === undefined ? name : `${name} (${say('_count')}: ${count})`)),
      }
    },
  }
}

export const productAnswers = answers(productMethods, {
  checkProductIdandName: (me, id, name) => isNameOf(me, 'product', id, name),
  addProduct,
  editProduct: (me, { product_id, data, seen }) => editProduct(me, product_id, data, seen),
  checkBarcodeUnique: (me, id, barcode) => isBarcodeTaken(me.needs('products', 'show'), barcode, id),
  'product.delete': (me, id) => removeRecord(me, 'product', id),
  'product.remove.gallery': (me, ids) => forgetFiles(me, 'product_images', ids),
  'product.remove.profileImage': (me, picture, id) => removePicture(me, 'images', picture, id),
  'product.remove.galleryImage': (me, picture, id) => removePicture(me, 'gallery', picture, id),
  getSearchProductCount: (me, search) => countOf(me, 'product', search),
  // The list is made anew for a call, because its words are in the language of whoever asks.
  prepareExportDataProduct: (me, request) => exportOf(me, readableList(me), productFieldKeys, request),
})

export const productFeeds = feeds(productPublications, {
  getProducts: (me, ...page) => ({ products: pageOf(me, productList, ...page) }),
  thisProduct: (me, id) => ({ this_product: atMostOne(openRecord(me, 'product', id)) }),
  // The history tells how many lie where, so hiding either the stores or the count closes it as a
  // whole. A product that is not found gives an empty history, not an error.
  productHistory(me, page, rows, id) {
    const { rights } = me.needs('products', 'show')
    if (isHidden(rights, 'products', 'stores') || isHidden(rights, 'products', 'count')) throw forbidden()
    const product = me.get(Products, id)
    if (!product) return { productHistory: [] }
    // The page is cut before the filter below, so it may hold fewer rows than were asked for
    // although older ones follow.
    const movements = me.entries(StockMovements).newest({ key: id }, ...askedPage(page, rows))
    // A deal may have the same id, and have moved other products.
    const own = movements.filter(({ productId }) => productId === id)
    return { productHistory: own.map(movement => movementRow(me, product, movement)) }
  },
  productNamesOnly(me, typed) {
    // Barcode matches stand first. The Set keeps the first of two equal objects, so a product
    // found both ways stays on top, and the cut comes last so that doubles take no room from
    // others.
    const found = [...withBarcode(me, typed.trim()), ...suggestions(me, 'product', typed)]
    const products = [...new Set(found)].slice(0, mostSuggestions)
    return { product_names: products.map(product => offeredRow(me, product)) }
  },
  // Ids that are gone or not visible drop out, so the answer can be shorter than the question.
  // Without the right to see products it is empty.
  offeredStock: (me, ids) => ({
    offered_stock: ids.flatMap(id => {
      const product = me.can('products', 'show') && me.get(Products, id)
      return product ? offeredRow(me, product) : []
    }),
  }),
  ModalTableProducts(me, search, limit) {
    const query = { sort: { name: 1 }, only: searchTest(me.needs('products', 'show'), 'product', search) } as const
    const { rights } = me
    return {
      modal_table_products: me.page(Products, query, 0, limit).map(found => {
        // Comes before the stores are put together, so that active further down knows of stores
        // that are switched off. A product without any stores counts as active.
        const product = onSale(me, found)
        const stores = stockByStore(product)
        // The stores go in before visiblePart, which can then cut them like other hidden fields.
        // The count is worked out after it and has to ask isHidden itself.
        return partOf(OfferedProduct, {
          ...visiblePart(rights, 'products', { ...product, stores }),
          count: isHidden(rights, 'products', 'count') ? undefined : totalOf(stores),
          active: stores.length === 0 || stores.some(({ active }) => active),
        })
      }),
    }
  },
})

/**
 * Shared by the name suggestions and the offered stock, so a product has the same shape when it is
 * picked and when its stock is read again.
 */
const offeredRow = (me: Me, product: ProductRecord) =>
  partOf(ProductNameRow, visiblePart(me.rights, 'products', onSale(me, product)))

/** A barcode means one thing, also where another one begins with it. */
const withBarcode = (me: Me, typed: string) =>
  me.can('products', 'show') && !isHidden(me.rights, 'products', 'barcode')
    ? ['barcode', 'variants.barcode'].flatMap(path => me.lookUp(Products, path, typed))
    : []

/**
 * Names are looked up as they are now. A store that is not found in Stores is sought in Former, so
 * old movements can keep its name.
 */
function movementRow(me: Me, { name, variants }: ProductRecord, movement: StockMovement): MovementRow {
  const { _id, action, count, createdAt, storeId, variantId, variantName, leadId } = movement
  // The _id inside find is that of the variant and hides the one of the movement. When the variant
  // is gone, the name stored with the movement stands in.
  const variant = variants?.find(({ _id }) => _id === variantId)
  const deal = leadId && me.can('deals', 'show') ? me.get(Deals, leadId) : undefined
  return {
    _id,
    action,
    count,
    createdAt,
    storeId,
    productName: name,
    variantName: (variant && nameOfVariant(me, variant)) ?? variantName,
    storeName: (me.get(Stores, storeId) ?? me.get(Former, storeId))?.name,
    deal: deal && { _id: deal._id, name: deal.leadname },
  }
}

/** In the language of the person, as the card has it. */
const nameOfVariant = (me: Me, { options, name }: ProductVariant) =>
  variantName(options, me.find(ProductOptions), me.user.profile.language ?? 'az') ?? name
