import { Textarea, TextInput } from '@mantine/core'
import { canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { currencies } from 'client/record/fields/choices'
import { currencyName } from 'client/record/names'
import { DateField } from 'client/ui/DateField'
import { SelectField } from 'client/ui/SelectField'
import { SteadyFields } from 'client/ui/SteadyFields'
import { observer } from 'mobx-react-lite'
import styles from './OfferFields.module.css'
import { OfferLines } from './OfferLines'
import type { TypedOffer } from './typedOffer'

interface OfferFieldsProps {
  /** Ties an input to its place in the form, which may hold more than the offer. */
  // biome-ignore lint/suspicious/noExplicitAny: the form library passes every kind of value through here
  field(name: keyof TypedOffer): any
  typed: Pick<TypedOffer, 'currency'>
  /** An offer that is there already: what the person may not see of it has no field. */
  isEdit?: boolean
}

/** All that makes an offer, for a new one, a stored one and the one that comes with a new deal. */
export const OfferFields = observer(function OfferFields({ field, typed, isEdit = false }: OfferFieldsProps) {
  const id = (name: string) => (isEdit ? `${name}_edit` : name)
  // Whoever loses the right to edit meanwhile still has his text to copy: the save says why it was refused.
  const has = (...names: string[]) => !isEdit || names.every(name => canSee('offers', name))
  return (
    <div className={styles.offer}>
      <SteadyFields>
        <div className={styles.head}>
          <TextInput
            id={id('offer_name')}
            label={t('offer_number')}
            required
            autoComplete="off"
            data-autofocus
            {...field('name')}
          />
          {has('currency') && (
            <SelectField
              id={id('currency')}
              label={t('product.currency')}
              {...field('currency')}
              value={typed.currency}
              choices={currencies()}
              nameOfMissing={currencyName(typed.currency)}
            />
          )}
          {has('startDate') && <DateField id={id('startDate')} label={t('startDate')} {...field('startDate')} />}
          {has('validDate') && <DateField id={id('validDate')} label={t('offer_end_date')} {...field('validDate')} />}
        </div>
        {has('products', 'branch', 'store') && (
          <OfferLines {...field('products')} currency={typed.currency} suffix={isEdit ? 'Edit' : undefined} />
        )}
        {has('note') && (
          <Textarea id={id('offer_note')} label={t('offer_note')} rows={4} resize="vertical" {...field('note')} />
        )}
      </SteadyFields>
    </div>
  )
})
