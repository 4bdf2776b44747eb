import { Switch, TextInput } from '@mantine/core'
import { IconCheck } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { isDesktop } from 'client/platform/device'
import { can, canEdit } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { DealCustomers } from 'client/record/card/cardSpec'
import { CustomFieldInputs } from 'client/record/fields/CustomFieldInputs'
import { currencies } from 'client/record/fields/choices'
import { DictionarySelect, GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { NewPaymentPanel } from 'client/record/payment/NewPaymentPanel'
import { openStages, pipelineOfStage, usePipelines } from 'client/record/pipelines'
import { AmountField } from 'client/ui/AmountField'
import { DateField } from 'client/ui/DateField'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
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
  const customers = (useLocation().state ?? {}) as DealCustomers
  const pipelines = usePipelines('deal')
  const stages = openStages('deal')
  const own = currentUser()?.settings.leadsTable.selectedPipeId
  const first = stages.find(({ value }) => pipelineOfStage('deal', value)?._id === own) ?? stages[0]
  const form = useDealForm(customers, first?.value ?? '')
  const { products, currency } = form.typed
  const isMixed = form.withOffer && products.some(line => isForeign(line, { currency }))
  const button = {
    busy: form.busy,
    disabled: !form.ready || !pipelines.ready,
    className: 'leadAdd',
    'data-disabled': isMixed || undefined,
    title: isMixed ? t('differentCurrencyProduct') : undefined,
  }
  return (
    <Page
      title={t('lead.yeni_sozlesme_yaratmag')}
      foot={
        <>
          <SaveButton {...button} id="submit_form" onClick={() => form.add('open')}>
            {t('users.add')}
          </SaveButton>
          <SaveButton {...button} variant="default" data-continue="true" onClick={() => form.add('continue')}>
            {t('users.addAndContinue')}
          </SaveButton>
          {canEdit('deals', 'status') && (
            <SaveButton
              {...button}
              variant="default"
              data-won="true"
              leftSection={<IconCheck size={16} stroke={1.75} />}
              onClick={() => form.add('won')}
            >
              {t('add_and_won_lead')}
            </SaveButton>
          )}
        </>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <form
        ref={form.element}
        id="leadAddForm"
        className={styles.form}
        inert={form.isHeld}
        noValidate
        // Enter sends nothing: somebody who types a long form has not finished with one field.
        onSubmit={event => event.preventDefault()}
      >
        <div className={styles.column}>
          <MainPanel form={form} />
          <CustomersPanel kind="lead" form={form} />
        </div>
        <div className={styles.column}>
          <OtherPanel form={form} />
          <NewPaymentPanel form={form} currency={currency} />
        </div>
        {form.withOffer && (
          <div className={styles.offer}>
            <Panel title={t('lead_offers_blok')}>
              <OfferFields field={form.field} typed={form.typed} />
              <div className={styles.total}>
                <OfferTotal lines={products} currency={currency} />
              </div>
            </Panel>
          </div>
        )}
      </form>
    </Page>
  )
})

const MainPanel = observer(function MainPanel({ form }: { form: OpenDealForm }) {
  const pipeline = pipelineOfStage('deal', form.line) as { hope?: boolean } | undefined
  return (
    <Panel title={t('product.esas_melumat')}>
      <FieldGrid>
        <WideField>
          <TextInput
            id="lead_name"
            label={t('lead.sozlesme_ad')}
            required
            autoComplete="off"
            spellCheck={false}
            autoFocus={isDesktop()}
            {...form.field('leadname')}
          />
        </WideField>
        <SelectField
          id="sector_select_lead"
          label={t('lead.qif_merhele')}
          {...form.field('line')}
          value={form.line}
          choices={openStages('deal')}
        />
        {pipeline?.hope && (
          <AmountField
            id="lead_perc"
            label={t('lead.sozlesme_ehtimali')}
            rightSection="%"
            rightSectionPointerEvents="none"
            {...form.field('lead_perc')}
          />
        )}
        <DictionarySelect
          of="source"
          id="companySourceForLeadAdd"
          required
          canAdd={can('settings', 'show')}
          {...form.field('contactSource')}
        />
        <DateField id="lead_date" label={t('lead.gozlenilen_tarix')} {...form.field('date')} />
        {!form.withOffer && (
          <>
            <AmountField id="budget" label={t('lead.budce')} {...form.field('budget')} />
            <SelectField
              id="currency"
              label={t('product.currency')}
              {...form.field('currency')}
              value={form.typed.currency}
              choices={currencies()}
            />
          </>
        )}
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
      </FieldGrid>
    </Panel>
  )
})

const OtherPanel = observer(function OtherPanel({ form }: { form: OpenDealForm }) {
  return (
    <Panel title={t('add_page_other')}>
      <FieldGrid>
        <PersonSelect id="responsibleUserForLeadAdd" {...form.field('responsibleUser')} />
        <GroupSelect id="groupId" {...form.field('groupId')} />
        {currentUser()?.profile.isRoot && (
          <DateField id="createdAtDateInput" label={t('formsCreatedDate')} {...form.field('createdAt')} />
        )}
        <WideField>
          <TagInput id="leadAddTags" {...form.field('tags')} />
        </WideField>
        <CustomFieldInputs
          definitions={form.definitions}
          mode="add"
          value={form.customFields}
          onChange={form.field('customFields').onChange}
        />
      </FieldGrid>
    </Panel>
  )
})
