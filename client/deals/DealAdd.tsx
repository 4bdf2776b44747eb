import { Switch } from '@mantine/core'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { DealCustomers } from 'client/record/card/cardSpec'
import { DictionarySelect } from 'client/record/fields/selects'
import { asksForChance } from 'client/record/pipelines'
import { NewStagedPage } from 'client/staged/NewStagedPage'
import { AmountField } from 'client/ui/AmountField'
import { DateField } from 'client/ui/DateField'
import { WideField } from 'client/ui/FieldGrid'
import { Panel } from 'client/ui/Panel'
import { observer } from 'mobx-react-lite'
import { isForeign } from 'model/deals/offers'
import { useLocation } from 'react-router'
import { CustomersPanel } from './CustomersPanel'
import styles from './DealAdd.module.css'
import { OfferFields } from './offers/OfferFields'
import { OfferTotal } from './offers/OfferLines'
import { type OpenDealForm, useDealForm } from './useDealForm'

/** The page for a new deal. Cards of customers open it with themselves filled in. */
export const DealAdd = observer(function DealAdd() {
  const form = useDealForm((useLocation().state ?? {}) as DealCustomers)
  const { products, currency, line } = form.typed
  const isMixed = form.withOffer && products.some(line => isForeign(line, { currency }))
  return (
    <NewStagedPage
      kind="deal"
      form={form}
      customers={<CustomersPanel kind="lead" form={form} source={form.field('contactSource')} />}
      besideStage={asksForChance(line) && <ChanceField form={form} />}
      ownFields={<DealFields form={form} />}
      hasOffer={form.withOffer}
      offer={
        form.withOffer && (
          <div className={styles.offer}>
            <Panel title={t('lead_offers_blok')}>
              <OfferFields field={form.field} typed={form.typed} />
              <div className={styles.total}>
                <OfferTotal lines={products} currency={currency} />
              </div>
            </Panel>
          </div>
        )
      }
      obstacle={isMixed ? t('differentCurrencyProduct') : undefined}
    />
  )
})

const ChanceField = ({ form }: { form: OpenDealForm }) => (
  <AmountField id="lead_perc" label={t('lead.sozlesme_ehtimali')} isPercent {...form.field('lead_perc')} />
)

const DealFields = observer(function DealFields({ form }: { form: OpenDealForm }) {
  return (
    <>
      <DictionarySelect
        of="source"
        id="companySourceForLeadAdd"
        required
        canAdd={can('settings', 'show')}
        {...form.field('contactSource')}
      />
      <DateField id="lead_date" label={t('lead.gozlenilen_tarix')} {...form.field('date')} />
      {can('offers', 'add') && (
        <WideField>
          <Switch
            id="auto_create_offer"
            label={t('auto_create_offer')}
            checked={form.withOffer}
            onChange={event => form.chooseOffer(event.currentTarget.checked)}
          />
        </WideField>
      )}
    </>
  )
})
