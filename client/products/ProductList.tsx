/*
 * Shows the products by handing their list spec to the shared list page.
 */
import { RecordListPage } from 'client/record/list/RecordListPage'
import { productList } from './list'

export const ProductList = () => <RecordListPage spec={productList} />
