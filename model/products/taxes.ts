import { findPriceBasedOnTaxRate } from 'model/platform/prices'
import type { TaxRecord } from 'model/record/dictionaries'
import type { ProductRecord, ProductVariant } from './products'
import { withTotals } from './stock'

/** The product once its tax has another rate. A price with tax that somebody has typed himself stays. */
export function withRate(product: ProductRecord, tax: Pick<TaxRecord, '_id' | 'percent'>, percent: number) {
  function follow<Goods extends Pick<ProductVariant, 'price' | 'sale_price' | 'tax_type'>>(goods: Goods): Goods {
    const withTax = (rate: number) => Number(findPriceBasedOnTaxRate(goods.price, rate))
    const follows = goods.tax_type === tax._id && goods.sale_price === withTax(tax.percent)
    return follows ? { ...goods, sale_price: withTax(percent) } : goods
  }
  return withTotals({ ...follow(product), ...(product.variants && { variants: product.variants.map(follow) }) })
}
