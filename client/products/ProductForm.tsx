/*
 * Lays out the fields of a product for both the add page and the card, in panels that all work on
 * one shared form object. Whether that object holds a product tells the two cases apart: without
 * one every field is shown, with one each field may depend on what the user is allowed to see. The
 * multi-variant switch decides which panels exist, and the currencies and the supplier move to
 * another panel with it. The panels keep no values themselves; they bind their inputs to the form
 * by field name.
 */
import { Switch, TextInput, Tooltip, UnstyledButton } from '@mantine/core'
import { addingSupplier } from 'client/organisation/adding'
import { can, canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { CustomFieldInputs } from 'client/record/fields/CustomFieldInputs'
import { currencies } from 'client/record/fields/choices'
import { DictionarySelect, GroupSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { AmountField } from 'client/ui/AmountField'
import columns from 'client/ui/columns.module.css'
import { EditableFields } from 'client/ui/EditableFields'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { LimitedLines, LimitedText } from 'client/ui/LimitedText'
import { Panel } from 'client/ui/Panel'
import { SelectField } from 'client/ui/SelectField'
import { SteadyFields } from 'client/ui/SteadyFields'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import { Barcode } from './Barcode'
import { PicturesPanel } from './PicturesPanel'
import styles from './ProductForm.module.css'
import { StockPanel } from './StockPanel'
import type { OpenProductForm } from './useProductForm'
import { VariantsPanel } from './VariantsPanel'

interface ProductFormProps {
  form: OpenProductForm
  /**
   * Left out by the add page, where it counts as true.
   */
  canEdit?: boolean
  /** Panels that only one of the two pages has. */
  children?: ReactNode
}

/** The fields of a product: what it is on the left, what changes daily on the right. */
export const ProductForm = observer(function ProductForm({ form, canEdit = true, children }: ProductFormProps) {
  // Without a product, the pictures and the stock are shown with no question of rights. With one,
  // each of the two panels needs its own right.
  const { product, values } = form
  return (
    <Form form={form} id={product ? undefined : 'productAddForm'}>
      <EditableFields canEdit={canEdit} className={`${columns.columns} ${styles.product}`}>
        <MainPanel form={form} />
        <div className={`${columns.column} ${styles.work}`}>
          {(!product || canSee('products', 'gallery')) && <PicturesPanel form={form} canEdit={canEdit} />}
          {(!product || canSee('products', 'stores')) && <StockPanel form={form} />}
          {values.multiVariant ? (
            <VariantsPanel form={form} canEdit={canEdit} />
          ) : (
            <>
              <SalePanel form={form} />
              <PurchasePanel form={form} />
            </>
          )}
        </div>
        <div className={columns.column}>
          <OtherPanel form={form} />
          {children}
        </div>
      </EditableFields>
    </Form>
  )
})

/**
 * Each panel gets the whole form instead of single values, so that as an observer it renders again
 * only for what it reads.
 */
interface PanelProps {
  form: OpenProductForm
}

/** A new product has all fields; on a card some may be hidden. */
const shows = ({ product }: OpenProductForm, field: string) => !product || canSee('products', field)
/**
 * A function and not a constant, so that the right is asked at each render and not once when the
 * module loads. It decides whether the dictionary fields offer to add an entry.
 */
const canAdd = () => can('settings', 'show')

const MainPanel = observer(function MainPanel({ form }: PanelProps) {
  const { field, values, product } = form
  // The value is taken out because three places need it: the input, the error text and the check
  // on blur. The rest is spread into the input.
  const { value, ...barcode } = field('barcode')
  // The order of the barcode props matters: its value, error and blur handler come after the
  // spread and so win over what the field brings. The error of barcodeError goes first, and the
  // field's own error shows only when there is none. The drawn barcode below uses the stored
  // product and not the typed text, so it changes only after saving. The multi-variant switch is
  // locked as soon as a product exists, and the tooltip that explains this is enabled only then.
  return (
    <Panel title={t('product.esas_melumat')}>
      <FieldGrid>
        <WideField>
          <Names form={form} />
        </WideField>
        <TextInput id="productCode" name="productCode" label={t('productCode')} inputMode="text" {...field('code')} />
        {shows(form, 'barcode') && (
          <LimitedText
            id="barcode"
            name="barcode"
            label={t('product.barcode')}
            placeholder={t('automatic')}
            title={t('product.barcode_add_automatic_notify')}
            inputMode="numeric"
            maxLength={40}
            autoComplete="off"
            {...barcode}
            value={value}
            error={form.barcodeError(value) || barcode.error}
            onBlur={() => form.checkBarcode(value)}
          />
        )}
        {shows(form, 'type') && (
          <SelectField
            id="select_type"
            label={t('product.group')}
            choices={[
              { value: '0', label: t('product.service') },
              { value: '1', label: t('product.item') },
            ]}
            {...field('type')}
          />
        )}
        {product?.barcode && <Barcode value={product.barcode} />}
        {shows(form, 'category') && (
          <WideField>
            <DictionarySelect of="productCategory" id="select_category" canAdd={canAdd()} {...field('category')} />
          </WideField>
        )}
        {shows(form, 'description') && (
          <WideField>
            <LimitedLines
              id="description"
              name="description"
              label={t('product.tesvir')}
              rows={3}
              maxLength={500}
              resize="vertical"
              {...field('description')}
            />
          </WideField>
        )}
        <WideField>
          <Tooltip label={t('multiVariantFixed')} disabled={!product}>
            <Switch
              id="multiVariant"
              name="multiVariant"
              className={styles.switch}
              label={t('multiVariantProduct')}
              checked={values.multiVariant}
              disabled={!!product}
              onChange={field('multiVariant').onChange}
            />
          </Tooltip>
        </WideField>
      </FieldGrid>
    </Panel>
  )
})

/**
 * Each pair holds the code shown to the user and the form field that stores the name in that
 * language. The const assertion keeps the field names as literals, which the form needs to accept
 * them. A further language needs a field of that name in the form.
 */
const languages = [
  ['AZ', 'nameAZ'],
  ['EN', 'nameEN'],
  ['RU', 'nameRU'],
] as const

const Names = observer(function Names({ form }: PanelProps) {
  const { field, values } = form
  // Remembers only a click on the button; a filled translation opens the fields without it.
  const [isOpened, setOpened] = useState(false)
  // One filled translation is enough to show all three fields. A product with only nameEN set, for
  // instance, opens with AZ and RU empty beside it.
  const isOpen = isOpened || languages.some(([, name]) => values[name])
  // Focus moves to the first language only after the button was clicked. A product that already
  // has translations would otherwise pull the cursor there on opening.
  return (
    <div className={styles.names}>
      {!isOpen && (
        <UnstyledButton id="addTranslation" className={styles.translate} onClick={() => setOpened(true)}>
          {t('addTranslation')}
        </UnstyledButton>
      )}
      <LimitedText
        id="productName"
        name="name"
        label={t('product.mehsulunAdi')}
        required
        maxLength={50}
        autoComplete="off"
        {...field('name')}
      />
      {isOpen && (
        <div id="translationsDiv" className={styles.translations}>
          {languages.map(([code, name], index) => (
            <LimitedText
              key={code}
              id={`productName${code}`}
              name={name}
              aria-label={`${t('product.mehsulunAdi')} ${code}`}
              autoFocus={isOpened && index === 0}
              leftSection={code}
              maxLength={50}
              autoComplete="off"
              {...field(name)}
            />
          ))}
        </div>
      )}
    </div>
  )
})

/**
 * A plain function and not a component: it reads the form during the render of the panel that
 * calls it, so that panel's observer follows the changes. Without variants both selects carry the
 * same label, since the panel title tells them apart. With variants they stand together in one
 * panel, so buyCurrency uses its own name as the text key and currency uses saleCurrency.
 */
const currencySelect = (form: OpenProductForm, name: 'currency' | 'buyCurrency') => (
  <SelectField
    id={name}
    name={name}
    // Beside the prices, the panel says of which one it is.
    label={t(!form.values.multiVariant ? 'product.currency' : name === 'buyCurrency' ? name : 'saleCurrency')}
    choices={currencies()}
    {...form.field(name)}
  />
)

/**
 * Called from the purchase panel without variants and from the last panel with them. The two calls
 * exclude each other, so the id stays unique on the page.
 */
const supplierSelect = ({ field }: OpenProductForm) => (
  <DictionarySelect of="supplier" id="supplier" canAdd={canAdd()} adding={addingSupplier} {...field('supplier')} />
)

const SalePanel = observer(function SalePanel({ form }: PanelProps) {
  const { priceField } = form
  // Shared by the amount inputs of this panel and spread before priceField, so a prop of the same
  // name from there would win.
  const amount = { placeholder: '0', hasCents: true }
  // Names of the rights and not of the inputs: sale_price, for example, belongs to the input with
  // the id retail. A field added to this panel must be listed here too, because the list decides
  // both whether the panel appears and which layout it gets.
  const names = ['price', 'currency', 'tax_type', 'sale_price', 'lowSalePrice']
  // A user who may see none of these fields gets no panel at all, instead of a title above an
  // empty box.
  if (!names.some(name => shows(form, name))) return null
  // The full grid is used only when all five fields are there. If a card hides just lowSalePrice,
  // four remain and the layout for fewer prices applies; a new product always has the full one.
  return (
    <Panel title={t('saleProductBlock')}>
      <div className={names.every(name => shows(form, name)) ? styles.prices : styles.fewPrices}>
        <SteadyFields>
          {shows(form, 'price') && (
            <AmountField
              id="productAmount"
              name="productAmount"
              label={t('product.price')}
              {...amount}
              {...priceField('price')}
            />
          )}
          {shows(form, 'currency') && currencySelect(form, 'currency')}
          {shows(form, 'tax_type') && (
            <DictionarySelect
              of="tax"
              id="tax_type"
              prompt={{ value: '', label: t('product.vergisiz') }}
              canAdd={canAdd()}
              addNames={{ id: 'sale_block', className: 'setTaxBlock' }}
              {...priceField('tax_type')}
            />
          )}
          {shows(form, 'sale_price') && (
            <AmountField
              id="retail"
              name="retail"
              label={t('sale_price_with_tax')}
              {...amount}
              {...priceField('sale_price')}
            />
          )}
          {shows(form, 'lowSalePrice') && (
            <AmountField
              id="lowSalePrice"
              name="lowSalePrice"
              label={t('lowSalePrice')}
              {...amount}
              {...priceField('lowSalePrice')}
            />
          )}
        </SteadyFields>
      </div>
    </Panel>
  )
})

const PurchasePanel = observer(function PurchasePanel({ form }: PanelProps) {
  const { priceField } = form
  // The supplier is the one field here that can be hidden, so the panel is never empty and needs
  // no check like that of the sale panel.
  return (
    <Panel title={t('buyProductBlock')}>
      <div className={styles.prices}>
        <SteadyFields>
          <AmountField
            id="buyPrice"
            name="buyPrice"
            label={t('buyPrice')}
            placeholder="0"
            hasCents
            {...priceField('buyPrice')}
          />
          {currencySelect(form, 'buyCurrency')}
          <DictionarySelect
            of="tax"
            id="buyTaxType"
            prompt={{ value: '', label: t('product.vergisiz') }}
            canAdd={canAdd()}
            addNames={{ id: 'buy_block', className: 'setTaxBlock' }}
            {...priceField('buyTaxType')}
          />
          {shows(form, 'supplier') && <div className={styles.wide}>{supplierSelect(form)}</div>}
        </SteadyFields>
      </div>
    </Panel>
  )
})

const OtherPanel = observer(function OtherPanel({ form }: PanelProps) {
  // The definitions say which custom fields exist, while what was entered into them lies in the
  // form's values as one object.
  const { field, values, definitions } = form
  // With variants, the sale and purchase panels are not rendered, so both currencies and the
  // supplier are offered here instead. They apply to the product as a whole and would otherwise
  // have no place on the page. The custom fields report their change under the single name
  // customFields, and they are told whether a product is being added or edited by the presence of
  // one in the form.
  return (
    <Panel title={t('other')}>
      <FieldGrid>
        {values.multiVariant && (
          <>
            {currencySelect(form, 'buyCurrency')}
            {shows(form, 'currency') && currencySelect(form, 'currency')}
            {shows(form, 'supplier') && <WideField>{supplierSelect(form)}</WideField>}
          </>
        )}
        {shows(form, 'manufacturer') && (
          <WideField>
            <DictionarySelect of="manufacturer" id="manufacturer" canAdd={canAdd()} {...field('manufacturer')} />
          </WideField>
        )}
        {shows(form, 'country') && <DictionarySelect of="country" id="country" {...field('country')} />}
        {shows(form, 'groupId') && <GroupSelect id="userCategory" {...field('groupId')} />}
        {shows(form, 'tagIds') && (
          <WideField>
            <TagInput id="tags" label={t('product.teq')} maxLength={20} {...form.tagField} />
          </WideField>
        )}
        <CustomFieldInputs
          definitions={definitions}
          mode={form.product ? 'edit' : 'add'}
          value={values.customFields}
          onChange={field('customFields').onChange}
        />
      </FieldGrid>
    </Panel>
  )
})
