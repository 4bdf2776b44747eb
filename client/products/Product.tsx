/*
 * Opens one product by the id in the route and shows it as an editable card. The outer component
 * only reads the id, the middle one subscribes to the product and decides between loading, not
 * found and the card, and the inner one owns the form. Deletion is prepared in the middle, because
 * it has to outlast the product: its state also decides what is shown once the record is gone.
 */
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { useRemoval } from 'client/record/card/useRemoval'
import { AppNotFound } from 'client/ui/AppNotFound'
import { DeleteButton } from 'client/ui/DeleteButton'
import { HalvesLoading } from 'client/ui/Halves'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { OpenProduct } from 'model/products/productMethods'
import { recordKinds } from 'model/record/recordKinds'
import { useParams } from 'react-router'
import { ProductForm } from './ProductForm'
import { useProductForm } from './useProductForm'

/** The card of a product. */
export function Product() {
  const { id = '' } = useParams()
  // What was typed belongs to one product: the next one begins without it.
  return <OpenCard key={id} id={id} />
}

const OpenCard = observer(function OpenCard({ id }: { id: string }) {
  // The id selects a single product, so the first document is the product and an empty list means
  // there is none.
  const { ready, docs } = useSubscription('thisProduct', id)
  const [product] = docs
  const { isLeaving, remove } = useRemoval({
    method: 'product.delete',
    args: [id],
    done: 'settings.melumat_silindi',
    listPath: recordKinds.product.listPath,
  })
  // After a deletion the product drops out of the subscription before the page has been left.
  // Without the isLeaving case, the user would see the not-found page for that moment.
  if (!ready || (!product && isLeaving)) return <HalvesLoading />
  return product ? <Card product={product} isLeaving={isLeaving} onDelete={remove} /> : <AppNotFound />
})

/**
 * The card is rendered only with a product at hand, so nothing below needs to handle a missing
 * one.
 */
interface CardProps {
  product: OpenProduct
  isLeaving: boolean
  /** `false` when the product is still there. */
  onDelete(): Promise<boolean>
}

const Card = observer(function Card({ product, isLeaving, onDelete }: CardProps) {
  // A saved form is empty again and shows the product.
  const form = useProductForm({ product })
  // Only an exact true opens the card for editing; any other answer hides the save and delete
  // buttons and makes the form read-only.
  const canEdit = can('products', 'edit') === true
  // The leave guard stays quiet while a deletion is leaving the page, since text typed into a
  // deleted product is no loss worth asking about.
  return (
    <Page
      title={product.name}
      tools={
        canEdit &&
        can('products', 'delete') && (
          <DeleteButton
            text={t('delete')}
            disabled={form.busy}
            id="productDeleteModal"
            title={t('product.deleteTitle')}
            name={product.name}
            onConfirm={onDelete}
          >
            {t('product.deleteQuestion')}
          </DeleteButton>
        )
      }
      foot={
        canEdit && (
          <SaveButton className="addProduct" busy={form.busy} disabled={!form.ready} onClick={() => form.save(true)}>
            {t('accounts.save')}
          </SaveButton>
        )
      }
    >
      <LeaveGuard isTyped={() => !isLeaving && form.isTyped()} />
      <ProductForm form={form} canEdit={canEdit} />
    </Page>
  )
})
