/*
 * Lays out the fields of one form in two panels, for adding and for editing alike. The state
 * belongs to the `form` passed in: `shows` decides whether a field is drawn, `markedField` ties it
 * to its value, and `facts` supplies the ids, name source and categories that differ between
 * expenses and incomes. Saving buttons are left to the page or dialog around it.
 */
import { Input } from '@mantine/core'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { markedField } from 'client/record/add/useRecordForm'
import { currencies } from 'client/record/fields/choices'
import { MerchantPicker } from 'client/record/fields/MerchantPicker'
import { ReportSelect } from 'client/record/fields/ReportSelect'
import { DictionarySelect, GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { currencyName, ownCurrency } from 'client/record/names'
import { AmountField } from 'client/ui/AmountField'
import columns from 'client/ui/columns.module.css'
import { DateField } from 'client/ui/DateField'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Panel } from 'client/ui/Panel'
import { SelectField } from 'client/ui/SelectField'
import { SteadyFields } from 'client/ui/SteadyFields'
import { observer } from 'mobx-react-lite'
import { DescriptionField } from './DescriptionField'
import styles from './MoneyForm.module.css'
import { NameField } from './NameField'
import { Receipt } from './Receipt'
import type { OpenMoneyForm } from './useMoneyForm'

interface MoneyFormProps {
  /**
   * Opened by the caller with `useMoneyForm`, so the typed values do not live in this component
   * and survive when its fields are mounted anew.
   */
  form: OpenMoneyForm
  /** On a page of its own, on the card of its project, or in a dialog. */
  place: 'page' | 'card' | 'dialog'
  /**
   * Set when the default would not tell two forms apart, as `MoneyDialog` does with its
   * `formName`. Left out, it becomes `facts.edit` or `facts.add`, depending on `isEdit`.
   */
  id?: string
}

/** The fields of an expense or an income. */
export const MoneyForm = observer(function MoneyForm({ form, place, id }: MoneyFormProps) {
  // The amount and the currency share one labelled box. If the amount is hidden, the label and its
  // `htmlFor` turn to the currency; if the currency is hidden, its name stands at the right end of
  // the amount instead. If both are hidden, the box goes too. `isEdit` also changes the form id
  // and the id of the tag field, and stops the name field from offering earlier names.
  const { kind, facts, shows, isEdit } = form
  // On a card both panels go without a title. The place also picks the form's class: a page and a
  // card have their own next to the columns, a dialog has none.
  const title = (text: 'product.esas_melumat' | 'product.elave_melumat') => (place === 'card' ? undefined : t(text))
  // Spread after a field's own props, so what it returns wins over a prop of the same name. The
  // currency is the exception: its `value` follows the spread, so that a record without a currency
  // shows `ownCurrency()` as chosen while `typed.currency` itself stays empty.
  const field = (name: keyof OpenMoneyForm['typed']) => markedField(form, name)
  // Either right is enough, and the second is the one for expenses even on an income form. The
  // picker wants a plain boolean, hence the `!!` where this is used.
  const canAddMerchant = can('settings', 'show') || can('expenses', 'add')
  return (
    <Form
      form={form}
      id={id ?? (isEdit ? facts.edit : facts.add)}
      className={place === 'dialog' ? undefined : `${columns.columns} ${styles[place]}`}
    >
      <Panel title={title('product.esas_melumat')}>
        <div className={styles.withReceipt}>
          <div className={styles.fields}>
            <SteadyFields>
              <NameField
                names={facts.names}
                offers={!isEdit}
                label={t(`${kind}.name`)}
                placeholder={t(`${kind}.name`)}
                required
                maxLength={50}
                data-autofocus
                {...field('name')}
              />
              {shows('report') && <ReportSelect of={kind} {...field('report')} />}
              <div className={styles.pair}>
                {shows('date') && (
                  <DateField id="date" name="date" label={t(`${kind}.date`)} required {...field('date')} />
                )}
                {(shows('amount') || shows('currency')) && (
                  <Input.Wrapper
                    label={t(shows('amount') ? `${kind}.amount` : `${kind}.currency`)}
                    labelProps={{ htmlFor: shows('amount') ? 'amount' : 'currency' }}
                    required
                  >
                    <div className={styles.amount}>
                      {shows('amount') && (
                        <AmountField
                          id="amount"
                          name="amount"
                          aria-label={t(`${kind}.amount`)}
                          {...(!shows('currency') && {
                            rightSection: currencyName(form.typed.currency),
                            rightSectionWidth: 48,
                          })}
                          {...field('amount')}
                        />
                      )}
                      {shows('currency') && (
                        <SelectField
                          id="currency"
                          name="currency"
                          aria-label={t(`${kind}.currency`)}
                          disabled={!form.hasOwnCurrency}
                          {...field('currency')}
                          value={form.typed.currency || ownCurrency()}
                          choices={currencies()}
                          nameOfMissing={currencyName(form.typed.currency)}
                        />
                      )}
                    </div>
                  </Input.Wrapper>
                )}
              </div>
              {shows('description') && <DescriptionField className={styles.description} {...field('description')} />}
            </SteadyFields>
          </div>
          {shows('image') && <Receipt photos={form.photos} ids={facts.photoIds} />}
        </div>
      </Panel>
      <Panel title={title('product.elave_melumat')}>
        <FieldGrid isSingle>
          {shows('merchant') && <MerchantPicker canAdd={!!canAddMerchant} {...field('merchant')} />}
          {shows('category') && (
            <DictionarySelect
              of={facts.categories}
              id="category"
              name="category"
              required={kind === 'expense'}
              canAdd
              {...field('category')}
            />
          )}
          {shows('responsibleUser') && (
            <PersonSelect
              id="responsibleUser"
              name="responsibleUser"
              label={t(`${kind}.responsibleUser`)}
              {...field('responsibleUser')}
            />
          )}
          {shows('tags') && <TagInput id={isEdit ? 'tags' : facts.tagsId} {...field('tags')} />}
          {shows('groupId') && <GroupSelect id="groupIdForCompanyAdd" name="groupId" {...field('groupId')} />}
        </FieldGrid>
      </Panel>
    </Form>
  )
})
