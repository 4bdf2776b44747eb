/*
 * Puts the shared product form on the page for adding a record and decides where the user goes
 * after saving. The form is created without a product, which is what makes the panels treat it as
 * a new one.
 */
import { can } from 'client/platform/rights'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { AddPage } from 'client/record/add/AddPage'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { ProductForm } from './ProductForm'
import { PurchaseExpense } from './PurchaseExpense'
import { useProductForm } from './useProductForm'

export const ProductAdd = observer(function ProductAdd() {
  const form = useProductForm({
    onSaved(id, staysOpen) {
      // When the page stays open for another product, the cursor returns to the first field;
      // otherwise the card of the new id opens.
      if (staysOpen) form.focusFirst()
      else go(recordKinds.product.path + id)
    },
  })
  return (
    <AddPage
      title={t('product.newProduct')}
      module="products"
      form={form}
      ready={form.ready}
      buttonClass="addProduct"
      onAdd={form.save}
    >
      <ProductForm form={form}>{can('expenses', 'add') && <PurchaseExpense form={form} />}</ProductForm>
    </AddPage>
  )
})
