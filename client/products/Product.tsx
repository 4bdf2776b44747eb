import { Button } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { go } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { AppNotFound } from 'client/ui/AppNotFound'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Loading } from 'client/ui/Loading'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { OpenProduct } from 'model/products/productMethods'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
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
  const { ready, docs } = useSubscription('thisProduct', id)
  const [product] = docs
  const [isLeaving, setLeaving] = useState(false)
  const { save } = useSave()

  async function remove() {
    setLeaving(true)
    const isGone = await save('product.delete', [id], { done: 'settings.melumat_silindi' })
    if (isGone) go(recordKinds.product.listPath, { replace: true })
    else setLeaving(false)
    return isGone
  }
  if (!ready || (!product && isLeaving)) return <Loading />
  return product ? <Card product={product} isLeaving={isLeaving} onDelete={remove} /> : <AppNotFound />
})

interface CardProps {
  product: OpenProduct
  isLeaving: boolean
  /** `false` when the product is still there. */
  onDelete(): Promise<boolean>
}

const Card = observer(function Card({ product, isLeaving, onDelete }: CardProps) {
  // A saved form is empty again and shows the product.
  const form = useProductForm({ product })
  const [isAsking, setAsking] = useState(false)
  const canEdit = can('products', 'edit') === true
  return (
    <Page
      title={product.name}
      tools={
        canEdit &&
        can('products', 'delete') && (
          <Button
            variant="subtle"
            color="red"
            disabled={form.busy}
            leftSection={<IconTrash size={16} stroke={1.75} />}
            title={t('delete')}
            onClick={() => setAsking(true)}
          >
            {t('delete')}
          </Button>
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
      <ConfirmDialog
        id="productDeleteModal"
        opened={isAsking}
        onClose={() => setAsking(false)}
        title={`${t('product.deleteTitle')}: ${product.name}`}
        onConfirm={onDelete}
      >
        {t('product.deleteQuestion')}
      </ConfirmDialog>
      <ProductForm form={form} canEdit={canEdit} />
    </Page>
  )
})
