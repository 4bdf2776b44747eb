/*
 * Holds the form in which an offer is written, be it a new one or one that is stored already. The
 * typed values live in useRecordForm: typedOffer or newOffer gives the start, and offerOf turns
 * them back into a record for the save. Lines take a path of their own: the ref seen keeps the
 * stored lines last taken over, and followLines merges newer ones into what is typed. An effect
 * calls it when the stored lines change, and refused does so when a save fails because of such a
 * change.
 */
import { Button } from '@mantine/core'
import { showAlert } from 'client/platform/alerts'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { useOpenEditor } from 'client/record/card/openEditors'
import { SaveButton } from 'client/ui/SaveButton'
import { keepFocus } from 'client/ui/typing'
import { useLeaving } from 'client/ui/useLeaving'
import { isSame } from 'live/merge'
import { observer } from 'mobx-react-lite'
import { NewOffer, type OfferRow } from 'model/deals/offerMethods'
import { isForeign, type OfferItem } from 'model/deals/offers'
import type { TolvanErrorReasons } from 'model/platform/errorReasons'
import { useEffect, useRef, useState } from 'react'
import { rebased, typedLine } from './lines'
import { OfferFields } from './OfferFields'
import { OfferTotal } from './OfferLines'
import styles from './OffersTab.module.css'
import { newOffer, offerOf, type TypedOffer, typedOffer, wrongOffer } from './typedOffer'

interface OfferFormProps {
  deal: string
  /** As it is stored now. Left out: a new one, in this currency. */
  offer?: OfferRow
  currency: string
  /** Told the id of what was saved. */
  onClose(saved?: string): void
}

export const OfferForm = observer(function OfferForm({ deal, offer, currency, onClose }: OfferFormProps) {
  /** The lines as the form has taken them over; colleagues may change them at any time. */
  const seen = useRef(offer?.products ?? [])
  // Computed once, so the start value keeps the same lines while seen moves on. Newer lines reach
  // the form through followLines, not through a changed start.
  const [firstLines] = useState(() => seen.current.map(typedLine))
  const form = useRecordForm({
    // Lines follow one by one, all other fields as a whole.
    start: offer ? { ...typedOffer(offer), products: firstLines } : newOffer(currency),
    onFollow: offer && (() => {}),
    schema: NewOffer,
    means: (typed: TypedOffer) => ({ ...offerOf(typed), lead: deal, ...(offer && { _id: offer._id }) }),
    wrong: wrongOffer,
    add: { method: 'add.offer', args: record => [record], done: 'settings.elave_edildi' },
    edit: offer && {
      method: 'edit.offer',
      // Sends just the fields that were touched: with one field changed, the second argument holds
      // that field alone. The lines last taken over go along as the third, even when nobody
      // touched the lines here.
      args({ _id, lead, ...fields }, touched) {
        const names = Object.keys(offerOf(form.form.getValues())) as (keyof typeof fields)[]
        return [_id, Object.fromEntries(names.filter(touched).map(name => [name, fields[name]])), seen.current]
      },
      done: 'contact.melumat_redakte',
    },
    // Handles only the refusal that brings the current lines with it; for another code, or without
    // lines, it returns false and leaves the form as it is. Currency and lines are both brought up
    // to date before the check for mixed currencies.
    refused({ error }) {
      const changed = error as Partial<ReturnType<typeof TolvanErrorReasons.offerChanged<OfferItem>>>
      const { code, lines } = changed
      if (code !== 'ERR_OFFER_CHANGED' || !lines) return false
      const { getValues, getInitialValues, setFieldValue, resetDirty, isDirty } = form.form
      const currency = changed.currency ?? getInitialValues().currency
      // Asked before resetDirty moves the point of comparison: a currency picked here stays, an
      // untouched one becomes the stored one.
      if (!isDirty('currency')) setFieldValue('currency', currency)
      resetDirty({ ...getInitialValues(), currency })
      followLines(lines)
      const isMixed = getValues().products.some(line => isForeign(line, getValues()))
      showAlert('warning', t(isMixed ? 'offer.currenciesDiffer' : 'offer.lookAgain'))
      return {}
    },
    onSaved: ({ record }) => onClose(record._id),
  })
  /** Lines that nobody has touched here become what colleagues have made of them. */
  function followLines(lines: readonly OfferItem[]) {
    const { getValues, getInitialValues, setFieldValue, resetDirty } = form.form
    // The merge needs the old lines as its base, so seen.current may move on only after this call.
    setFieldValue('products', rebased(getValues().products, lines, seen.current))
    resetDirty({ ...getInitialValues(), products: lines.map(typedLine) })
    seen.current = [...lines]
  }
  // Without a dependency list this runs after each render. followLines makes seen.current equal to
  // the stored lines, so the isSame check ends the round. While the form is held nothing is taken
  // over; a later render catches up.
  useEffect(() => {
    if (offer?.products && !form.isHeld && !isSame(offer.products, seen.current)) followLines(offer.products)
  })
  const { products } = form.typed
  const isMixed = products.some(line => isForeign(line, form.typed))
  useOpenEditor(form.isTyped)
  const { leave, question } = useLeaving(form.isTyped, onClose)
  useEffect(() => form.focusFirst(), [])
  return (
    <>
      <Form form={form} data-fills-panel>
        <div className={styles.fields}>
          <OfferFields field={form.field} typed={form.typed} isEdit={!!offer} />
        </div>
        <footer className={styles.foot}>
          <SaveButton
            className={offer ? 'saveData' : 'offerAdd'}
            busy={form.busy}
            data-disabled={isMixed || undefined}
            title={isMixed ? t('differentCurrencyProduct') : undefined}
            onMouseDown={keepFocus}
            onClick={() => form.submit()}
          >
            {t(offer ? 'accounts.save' : 'users.add')}
          </SaveButton>
          <Button
            variant="subtle"
            color="gray"
            className="cancelEdit"
            disabled={form.busy}
            onMouseDown={keepFocus}
            onClick={leave}
          >
            {t('cancel')}
          </Button>
          <OfferTotal lines={products} currency={form.typed.currency} isEdit={!!offer} />
        </footer>
      </Form>
      {question}
    </>
  )
})
