import { can } from 'client/platform/rights'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { ProductForm } from './ProductForm'
import { PurchaseExpense } from './PurchaseExpense'
import { useProductForm } from './useProductForm'

export const ProductAdd = observer(function ProductAdd() {
  const form = useProductForm({
    onSaved(id, staysOpen) {
      if (staysOpen) form.element.current?.querySelector('input')?.focus()
      else go(recordKinds.product.path + id)
    },
  })
  const button = { busy: form.busy, disabled: !form.ready, className: 'addProduct' }
  return (
    <Page
      title={t('product.newProduct')}
      foot={
        <>
          <SaveButton {...button} onClick={() => form.save()}>
            {t('users.add')}
          </SaveButton>
          <SaveButton {...button} variant="default" data-continue="1" onClick={() => form.save(true)}>
            {t('users.addAndContinue')}
          </SaveButton>
        </>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <ProductForm form={form}>{can('expenses', 'add') && <PurchaseExpense form={form} />}</ProductForm>
    </Page>
  )
})
