/*
 * Maps page names to components behind import functions; `products` also receives the `product`
 * page.
 */
import { page } from 'client/platform/pages'

const product = page(() => import('./Product'), 'Product')

export const productPages = {
  products: page(() => import('./ProductList'), 'ProductList', product),
  product_add: page(() => import('./ProductAdd'), 'ProductAdd'),
  product,
  productHistory: page(() => import('./ProductHistory'), 'ProductHistory'),
}
