/*
 * Offers to record an expense together with a new product. The switch decides whether the form
 * holds a purchase or null, and the fields exist only while there is one. Each field writes back a
 * new purchase object with one entry replaced, so the form sees every change as a new value. The
 * receipt is an upload kept beside that value and not inside it.
 */
import { Switch } from '@mantine/core'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { MerchantPicker } from 'client/record/fields/MerchantPicker'
import { ReportSelect } from 'client/record/fields/ReportSelect'
import { DictionarySelect, PersonSelect } from 'client/record/fields/selects'
import { DateField } from 'client/ui/DateField'
import { FieldGrid } from 'client/ui/FieldGrid'
import { LimitedLines } from 'client/ui/LimitedText'
import { Panel } from 'client/ui/Panel'
import { PictureField } from 'client/ui/PictureField'
import { observer } from 'mobx-react-lite'
import { newPurchase, type TypedPurchase } from './purchase'
import type { OpenProductForm } from './useProductForm'

/** Books what the first stock of a new product has cost. */
export const PurchaseExpense = observer(function PurchaseExpense({ form }: { form: OpenProductForm }) {
  const { purchase } = form
  const { value, onChange, error } = purchase
  // Binds an input to one entry of the purchase. The value is asserted to be present, so this may
  // only be called inside the block that checks for it.
  const field = <Name extends keyof TypedPurchase>(name: Name) => ({
    value: value![name],
    // Copies the other entries: choosing a date, for example, gives the same purchase with only
    // date replaced.
    onChange: (typed: TypedPurchase[Name]) => onChange({ ...value!, [name]: typed }),
  })
  // Switching off sets null and drops what was typed; switching on again starts from a fresh
  // purchase. The message about the category needs both an error and an empty category, so it goes
  // away as soon as one is chosen.
  return (
    <Panel title={t('report.expense')}>
      <FieldGrid isSingle>
        <Switch
          id="expenseCk"
          label={t('expense.new_expense')}
          checked={!!value}
          onChange={event => onChange(event.currentTarget.checked ? newPurchase() : null)}
        />
        {value && (
          <>
            <DictionarySelect
              of="expenseCategory"
              id="category"
              required
              canAdd={can('settings', 'show')}
              error={!value.category && error && t('expense.categoryMissing')}
              {...field('category')}
            />
            <DateField id="date" name="date" label={t('expense.date')} {...field('date')} />
            <MerchantPicker {...field('merchant')} />
            {can('reports', 'show') && <ReportSelect of="expense" {...field('report')} />}
            <PersonSelect id="responsibleUser" {...field('responsibleUser')} />
            <LimitedLines
              id="expDescription"
              label={t('product.tesvir')}
              rows={2}
              maxLength={200}
              resize="vertical"
              value={value.description}
              onChange={event => field('description').onChange(event.currentTarget.value)}
            />
            <PictureField uploads={purchase.receipt} ids={{ field: 'image' }} />
          </>
        )}
      </FieldGrid>
    </Panel>
  )
})
