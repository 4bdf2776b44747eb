/*
 * Makes up the catalogue with its stock, and then a history that leads to exactly this stock.
 * foundProducts multiplies the names in range by their sizes and appends the products with
 * variants, which are built once at loading. foundMovements needs the finished products, deals and
 * offers: it takes the counts as what is left today and calculates back from the sales.
 * withPictures stores files through the backend, so it stands apart from the building. Product
 * _ids follow from the position in range, and pictures refers to them, so new goods in between
 * shift both.
 */
import type { Backend } from 'backend/platform/backend'
import type { DealRecord } from 'model/deals/deals'
import type { OfferRecord } from 'model/deals/offers'
import { defaultCurrencyId } from 'model/platform/codes'
import { findPriceBasedOnTaxRate, roundToTwo } from 'model/platform/prices'
import { ProductRecord, type ProductVariant, StockMovement } from 'model/products/products'
import { withTotals } from 'model/products/stock'
import { StoreRecord } from 'model/products/stores'
import { combinations, optionsOfVariants, variantId, variantName } from 'model/products/variants'
import { addFile, type attachments } from './attachments'
import { chanceOf, day, saved } from './chance'
import { customValues } from './customFields'
import { suppliers } from './organisation'
import { manufacturers, productOptions, taxes } from './settings'

/**
 * Products are placed in the first two stores only, through slice(0, 2), so the inactive one must
 * stay behind them. active and type are taken out of the row because the record keeps them under
 * settings.
 */
export const stores = [
  {
    _id: 'centralStore',
    name: 'Bakı mərkəzi anbarı',
    code: 'BAK',
    address: 'Bakı, Binəqədi şossesi 41',
    active: true,
    type: 'warehouse',
  },
  {
    _id: 'ganjaStore',
    name: 'Gəncə anbarı',
    code: 'GNC',
    address: 'Gəncə, Sənaye küçəsi 5',
    active: true,
    type: 'warehouse',
  },
  {
    _id: 'oldStore',
    name: 'Sumqayıt köhnə anbar',
    code: 'SUM',
    address: 'Sumqayıt, Liman küçəsi 2',
    active: false,
    type: 'shop',
  },
].map(({ active, type, ...store }) =>
  saved(StoreRecord, {
    ...store,
    phone: '012 014 00 40',
    responsibleUser: 'demoUsermanager',
    contactPerson: { name: 'Tərlan Muradlı', phone: '050 014 00 41' },
    settings: { active, type },
    createdAt: day(-380, 10),
  }),
)

/** What the company sells: names with the price of the smallest size, and the sizes with what they cost more. */
const range: { category: string; sizes: Record<string, number>; prices: Record<string, number> }[] = [
  {
    category: 'tea',
    sizes: { '100 q': 1, '250 q': 2.3, '1 kq': 8.5 },
    prices: {
      'Qara çay': 2.4,
      'Yaşıl çay': 2.9,
      'Kəklikotulu çay': 3.1,
      'Qızılgüllü çay': 3.6,
      'Darçınlı çay': 3.3,
      'Türk qəhvəsi': 4.2,
      'Dənəli qəhvə': 5.5,
    },
  },
  {
    category: 'sweets',
    sizes: { '500 q': 1, '1 kq': 1.9 },
    prices: {
      'Şəki halvası': 9,
      Paxlava: 11,
      Şəkərbura: 10,
      Badambura: 10.5,
      Qoğal: 6,
      Noğul: 5,
      'Nar lokumu': 7.5,
    },
  },
  {
    category: 'nuts',
    sizes: { '250 q': 1, '1 kq': 3.8 },
    prices: {
      'Fındıq ləpəsi': 5.5,
      'Badam ləpəsi': 6.2,
      'Qoz ləpəsi': 5.8,
      Püstə: 9.4,
      'Ərik qurusu': 3.9,
      'Əncir qurusu': 4.4,
      Kişmiş: 2.7,
    },
  },
  {
    category: 'preserves',
    sizes: { '400 q': 1, '800 q': 1.8 },
    prices: {
      'Ağ gilas mürəbbəsi': 4.9,
      'Qoz mürəbbəsi': 6.9,
      'Əncir mürəbbəsi': 4.7,
      'Heyva mürəbbəsi': 4.2,
      Narşərab: 5.2,
      'Xiyar turşusu': 3.1,
      'Üzüm yarpağı': 3.6,
    },
  },
  {
    category: 'spices',
    sizes: { '50 q': 1, '200 q': 3.6 },
    prices: { Sumaq: 1.4, Sarıkök: 1.2, Darçın: 1.6, 'Qara istiot': 1.8, Zirə: 1.5, Kəklikotu: 1.3, Zəfəran: 38 },
  },
  {
    category: 'tableware',
    sizes: { kiçik: 1, böyük: 1.6 },
    prices: {
      'Armudu stəkan dəsti': 14,
      'Çini çaydan': 18,
      'Piyalə dəsti': 16,
      'Mis sini': 32,
      'Mis samovar': 180,
      'Şirniyyat qabı': 12,
      'Gil küpə': 22,
    },
  },
  {
    category: 'equipment',
    sizes: { '': 1 },
    prices: {
      'Elektrik samovarı': 240,
      'Soyuducu vitrin': 1850,
      'Qəhvə maşını': 3200,
      'Konveksiya sobası': 2700,
      'Paslanmayan polad masa': 460,
      'Qabyuyan maşın': 2900,
      Xəmirqarışdıran: 1350,
      'Mətbəx tərəzisi': 95,
    },
  },
  {
    category: 'services',
    sizes: { '': 1 },
    prices: {
      'Çatdırılma, Bakı': 10,
      'Çatdırılma, regionlar': 35,
      'Təcili çatdırılma': 25,
      'Avadanlığın quraşdırılması': 150,
      'Texniki baxış': 80,
      'Hədiyyə qablaşdırması': 4,
      'Loqo çapı': 60,
      'Etiket dizaynı': 120,
      'Barista təlimi': 220,
      'Menyu məsləhəti': 180,
      'Degustasiya təşkili': 300,
      'Anbarda saxlama, 1 ay': 90,
      'Avadanlıq icarəsi, 1 gün': 45,
      'Sərgi stendinin qurulması': 400,
    },
  },
]

export function foundProducts() {
  const chance = chanceOf('products')
  // One product for each pair of name and size, 113 in all. Qara çay at 2.4 costs 5.52 for 250 q
  // (times 2.3) and 20.4 for 1 kq (times 8.5). Object.entries keeps the written order only as long
  // as no key looks like a whole number: a size called '100' would jump to the front and shift the
  // _ids.
  const goods = range.flatMap(({ category, sizes, prices }) =>
    Object.entries(prices).flatMap(([name, price]) =>
      Object.entries(sizes).map(([size, times]) => ({
        category,
        name: size ? `${name}, ${size}` : name,
        price: roundToTwo(price * times),
      })),
    ),
  )
  const simple = goods.map(({ category, name, price }, index) => {
    // A service has no purchase price, maker or supplier and isn't tracked, so foundMovements
    // passes it over.
    const isService = category === 'services'
    // Taken by position, so reordering taxes in the settings changes the tax and the sale price of
    // all these products.
    const tax = chance.happens(85) ? taxes[0]! : taxes[2]!
    // The fields are worked out from top to bottom and several of them draw from chance, so moving
    // one changes the order of the draws. Barcodes go up by 10 and codes by 1 from XT-1001. A
    // price of 2.4 gives a purchase price of 1.68 and a lowest price of 2.16. Suppliers are dealt
    // out in turn: the 27th product starts again with the first of the 26.
    const product = saved(ProductRecord, {
      _id: `demoProduct${index + 1}`,
      name,
      code: `XT-${1001 + index}`,
      category,
      type: isService ? 0 : 1,
      // Numbers from 20 on are for a company's own use.
      barcode: String(2000140000017 + index * 10),
      price,
      sale_price: Number(findPriceBasedOnTaxRate(price, tax.percent)),
      buyPrice: isService ? 0 : roundToTwo(price * 0.7),
      lowSalePrice: roundToTwo(price * 0.9),
      tax_type: tax._id,
      buyTaxType: isService ? undefined : tax._id,
      currency: defaultCurrencyId,
      buyCurrency: defaultCurrencyId,
      country: isService ? undefined : chance.oneOf(['AZ', 'AZ', 'AZ', 'TR', 'GE', 'IT']),
      manufacturer: isService ? undefined : chance.oneOf(manufacturers)._id,
      supplier: isService ? undefined : suppliers[index % suppliers.length]?._id,
      trackInventory: !isService,
      allowMinusInventory: isService,
      stores: whereItIs(
        stores.slice(0, 2).map(({ _id }) => ({
          _id: `${_id}${index + 1}`,
          store: _id,
          count: isService || chance.happens(12) ? 0 : chance.between(2, 400),
        })),
      ),
      customFields: customValues(chance, 'product'),
      userId: 'demoUsermanager',
      createdAt: chance.moment(day(-380), day(-20)),
    })
    return withTotals(product)
  })
  // The products with variants are the same objects at every call; whoever changes one changes it
  // for all callers.
  return [...simple, ...inVariants]
}

/** What lies nowhere, such as a service, is offered from the first store. */
function whereItIs<Row extends { count: number }>(rows: Row[]): Row[] {
  // Counts of 0 and 40 leave only the second row; 0 and 0 leave the first with its 0. Only an
  // empty list stays empty.
  const filled = rows.filter(({ count }) => count > 0)
  return filled.length > 0 ? filled : rows.slice(0, 1)
}

/** What is sold in several ways: a name, the price of the first variant and the options. */
const variety: [name: string, en: string, ru: string, price: number, options: string[]][] = [
  ['Naxışlı stəkan dəsti', 'Patterned glass set', 'Набор стаканов с узором', 9, ['colour', 'set']],
  ['Naxışlı fincan dəsti', 'Patterned cup set', 'Набор чашек с узором', 12, ['colour', 'set']],
  ['Önlük', 'Apron', 'Фартук', 15, ['size', 'colour']],
  ['Barista köynəyi', 'Barista shirt', 'Рубашка бариста', 28, ['size']],
  ['Çay süzgəci', 'Tea strainer', 'Ситечко для чая', 4.5, ['colour']],
  ['Termos', 'Thermos', 'Термос', 32, ['colour']],
]

/**
 * Runs while the module loads, so stores and variety must be defined above it.
 */
const inVariants = variety.map(([name, en, ru, price, optionIds], index) => {
  const _id = `demoVariety${index + 1}`
  // The order of the ids in variety decides the order of the combinations. An id missing from
  // productOptions comes out as undefined and stops the loading at the next line.
  const options = optionIds.map(id => productOptions.find(option => option._id === id)!)
  const ways = combinations(options.map(({ _id, values }) => ({ _id, values: values.map(({ _id }) => _id) })))
  // Inside, options is one choice of values and hides the outer options, which are the
  // definitions.
  const variants = ways.map((options, way) => {
    // Each further way costs 35 % of the first price more: 9, 12.15, 15.3 and so on.
    const cost = roundToTwo(price * (1 + way * 0.35))
    // The first way of the first product is XV-101, while the product itself is XV-1. Barcodes of
    // variants start 10 above the product's own, and products lie 1000 apart, so the two never
    // meet with fewer than 990 ways. Counts come from a formula, not from chance: multiples of 6
    // from 0 to 66, with way 0 of the first product having 0 in the first store and 30 in the
    // second. The 18 belongs to the tax 'vat'; change them together.
    return {
      _id: variantId(options),
      name: variantName(options, productOptions, 'az') ?? '',
      options,
      code: `XV-${index + 1}${String(way + 1).padStart(2, '0')}`,
      barcode: String(2000150000010 + index * 1000 + way),
      price: cost,
      sale_price: Number(findPriceBasedOnTaxRate(cost, 18)),
      tax_type: 'vat',
      buyTaxType: 'vat',
      buyPrice: roundToTwo(cost * 0.7),
      lowSalePrice: roundToTwo(cost * 0.9),
      stores: stores.slice(0, 2).map(({ _id: store }, at) => ({
        _id: `${store}V${index}${way}`,
        store,
        active: true,
        count: ((way * 7 + at * 5 + index) % 12) * 6,
      })),
    }
  })
  // Prices and stock are given on the variants, not on the product. variantOptions is derived from
  // the finished variants, so it must come after them; its values are spread into plain arrays.
  const product = saved(ProductRecord, {
    _id,
    name,
    namei18n: { az: name, en, ru },
    code: `XV-${index + 1}`,
    barcode: String(2000150000000 + index * 1000),
    category: 'tableware',
    multiVariant: true,
    trackInventory: true,
    allowMinusInventory: false,
    description: 'Hədiyyə qutusunda, nəlbəki ilə birlikdə.',
    tagIds: ['holidayGift'],
    currency: defaultCurrencyId,
    buyCurrency: defaultCurrencyId,
    country: 'AZ',
    manufacturer: 'absheronPottery',
    variants,
    variantOptions: optionsOfVariants(variants).map(({ _id, values }) => ({ _id, values: [...values] })),
    userId: 'demoUsermanager',
    createdAt: day(-60 + index, 11),
  })
  return withTotals(product)
})

/** What became of the stock: all that came in at first, and what won deals took of it since. */
export function foundMovements(products: ProductRecord[], deals: DealRecord[], offers: OfferRecord[]) {
  // Only a true status counts as won; open and lost deals take nothing from the stock.
  const won = new Map(deals.filter(({ status }) => status).map(deal => [deal._id, deal]))
  const sales = offers.flatMap(offer =>
    offer.products.flatMap(line => {
      // Every offer of a won deal counts, if it has several. Lines without a store or without
      // tracking are dropped by the empty array, and a line without a count stands for one piece.
      const deal = won.get(offer.lead)
      return deal && line.store && line.trackInventory ? [{ ...line, deal, offer, count: line.count ?? 1 }] : []
    }),
  )
  return products
    .filter(({ trackInventory }) => trackInventory)
    .flatMap(product => {
      // One place for each store row, first of the product itself, then of each variant. The
      // prices come from whichever of the two the row belongs to.
      const places = [
        ...(product.stores ?? []).map(row => ({ ...row, ...pricesIn(product), variant: undefined })),
        ...(product.variants ?? []).flatMap(variant =>
          (variant.stores ?? []).map(row => ({ ...row, ...pricesIn(variant), variant })),
        ),
      ]
      // _id and active are taken out so that the row's own values don't slip into the movements
      // with prices.
      return places.flatMap(({ store, count, variant, _id: _, active: __, ...prices }) => {
        const here = sales
          .filter(sale => sale._id === product._id && sale.store === store)
          .sort((a, b) => a.deal.endDay!.getTime() - b.deal.endDay!.getTime())
        // What is there now plus what was sold is what once came in. With 40 left after sales of 3
        // and 5, it starts at 48 and goes to 45 and then 40. The sales must be sorted by day for
        // these steps to be in order of time.
        let left = count + here.reduce((sum, sale) => sum + sale.count, 0)
        // Neither stock nor sales, so there is nothing to tell. A sold-out place still gets its
        // history.
        if (left === 0) return []
        const about = {
          productId: product._id,
          storeId: store,
          variantId: variant?._id,
          variantName: variant?.name,
          ...prices,
        }
        // The stock arrives when the product was created, or a day before the earliest sale if
        // that is sooner, so no sale precedes it.
        const first = Math.min(
          product.createdAt.getTime(),
          ...here.map(({ deal }) => deal.endDay!.getTime() - 86_400_000),
        )
        // Reads left at the moment of the call, so left must already hold the count after the
        // movement. A sale of 3 that leaves 45 gives before 48, after 45 and adjustment -3.
        const move = (_id: string, by: number, more: object) => {
          const movement = { ...about, _id, count: { before: left - by, after: left, adjustment: by }, ...more }
          return saved(StockMovement, movement as Parameters<typeof saved<typeof StockMovement>>[1])
        }
        // Without a variant its part is left out, as in demoProduct1-centralStore-0. Number 0 is
        // the arrival, and sales count from 1.
        const key = [product._id, variant?._id, store].filter(Boolean).join('-')
        // The first move has to be made before the map below starts lowering left; there before
        // comes out as 0.
        return [
          move(`${key}-0`, left, { action: 'initial', userId: product.userId, createdAt: new Date(first) }),
          ...here.map(({ count, deal, offer }, index) => {
            left -= count
            const cause = { leadId: deal._id, offerId: offer._id, userId: deal.responsibleUser }
            return move(`${key}-${index + 1}`, -count, { action: 'sale', ...cause, createdAt: deal.endDay })
          }),
        ]
      })
    })
}

/**
 * Names the six fields one by one, so nothing else of a product or variant gets into a movement.
 */
const pricesIn = ({
  price,
  sale_price,
  buyPrice,
  lowSalePrice,
  tax_type,
  buyTaxType,
}: ProductVariant | ProductRecord) => ({
  price,
  sale_price,
  buyPrice,
  lowSalePrice,
  tax_type,
  buyTaxType,
})

/** Which products can be looked at: the first picture is the main one. */
const pictures: Record<string, (keyof typeof attachments)[]> = {
  demoProduct1: ['teaPack', 'teaGlass', 'teaLeaves'],
  demoVariety1: ['glassSet'],
}

/**
 * Returns a copy and leaves the product as it was, but adds the files to the backend at every
 * call. demoProduct1 gets teaPack as its main picture and the other two in the gallery; a product
 * without pictures gets undefined and an empty gallery.
 */
export const withPictures = (backend: Backend, product: ProductRecord): ProductRecord => {
  const by = { user_id: product.userId, createdAt: product.createdAt }
  const [images, ...gallery] = (pictures[product._id] ?? []).map(name => addFile(backend, name, by)._id)
  return { ...product, images, gallery }
}
