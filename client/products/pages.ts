import { page } from 'client/platform/pages'

export const productPages = {
  products: page(() => import('./ProductList'), 'ProductList'),
  product_add: page(() => import('./ProductAdd'), 'ProductAdd'),
  product: page(() => import('./Product'), 'Product'),
  productHistory: page(() => import('./ProductHistory'), 'ProductHistory'),
}
