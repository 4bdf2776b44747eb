/*
 * Lets a person pick product options and their values, and turns them into variants of the product
 * form. The dialog works on rows of one option and its values: typed freely when all variants are
 * made anew, or derived from the form's present variants when one is added. Saving checks the
 * rows, counts the combinations, builds them and hands them to the form. A check that fails shows
 * an alert and leaves the dialog open.
 */
import { ActionIcon, Button } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { ProductOptions } from 'client/platform/collections'
import { can } from 'client/platform/rights'
import { language, t } from 'client/platform/texts'
import { NoneYet } from 'client/record/fields/NoneYet'
import { AddRowButton } from 'client/ui/AddRowButton'
import { Dialog } from 'client/ui/Dialog'
import { SelectField } from 'client/ui/SelectField'
import { SeveralField } from 'client/ui/SeveralField'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import { mostVariants } from 'model/products/products'
import { combinations, optionsOfVariants, optionText, variantId } from 'model/products/variants'
import type { ProductOptionRecord } from 'model/record/dictionaries'
import { useState } from 'react'
import styles from './ProductForm.module.css'
import type { OpenProductForm } from './useProductForm'

/**
 * Both hold ids. An empty `option` means that none is chosen yet.
 */
interface OptionRow {
  option: string
  values: string[]
}

interface OptionsDialogProps {
  form: OpenProductForm
  /** Adds one variant with the options that the product has; else all combinations take the place of the variants. */
  isSingle: boolean
  opened: boolean
  onClose(): void
}

/**
 * The button for another row shows while there are fewer rows than this and than there are
 * options. With two options in all, it goes after the second row, as an option can stand in one
 * row only.
 */
const mostOptions = 3

export const OptionsDialog = observer(function OptionsDialog({ form, isSingle, opened, onClose }: OptionsDialogProps) {
  const all = ProductOptions.find({}, { sort: { createdAt: 1 } })
  const [typed, setTyped] = useState<OptionRow[]>([{ option: '', values: [] }])
  // Set by the first press on save, so that empty fields are not marked before.
  const [isTried, setTried] = useState(false)
  // Derived anew at each drawing from the options that the form's variants use. The blank row that
  // `typed` begins with matches none of them, so the first value is taken. An empty list found in
  // `typed` counts as an answer and does not bring the first value back.
  const fixed = optionsOfVariants(form.variants).map(({ _id }) => ({
    option: _id,
    // The first value stands chosen.
    values:
      typed.find(({ option }) => option === _id)?.values ??
      (ProductOptions.get(_id)?.values ?? []).slice(0, 1).map(value => value._id),
  }))
  const rows = isSingle ? fixed : typed
  const { lines, add, addButton } = useRows(rows, setTyped)

  function save() {
    setTried(true)
    // A row without an option or without values would leave nothing to combine, so nothing is
    // built until all rows are filled.
    if (rows.some(({ option, values }) => !option || values.length === 0)) return showAlert('danger', t('fillRequired'))
    // Options with 3 and 4 values make 3 × 4 = 12 variants. The number is checked before
    // `combinations` runs, so a list that is too long is never built.
    const count = rows.reduce((product, { values }) => product * values.length, 1)
    if (count > mostVariants) return showAlert('danger', t('tooManyVariants', { count, most: mostVariants }))
    const made = combinations(rows.map(({ option, values }) => ({ _id: option, values })))
    // When one variant is added, a row with one value each gives a single combination, which is
    // `made[0]`. Its id is compared with those of the form's variants, and a combination that is
    // already there is refused.
    if (!isSingle) form.generateVariants(made)
    else if (form.variants.some(({ _id }) => _id === variantId(made[0]!)))
      return showAlert('danger', t('variantExists'))
    else form.addVariant(made[0]!)
    // Reached only when the form has taken the variants. The marks go, while `typed` is not
    // emptied here.
    setTried(false)
    onClose()
  }

  return (
    <Dialog
      id={isSingle ? 'variantEditModal' : 'variantModal'}
      opened={opened}
      onClose={onClose}
      title={t('chooseProductOptions')}
      size="lg"
      foot={
        <Button id={isSingle ? 'addVariant' : 'createVariants'} disabled={all.length === 0} onClick={save}>
          {t(isSingle ? 'users.add' : 'accounts.save')}
        </Button>
      }
    >
      {all.length === 0 && (
        <NoneYet
          text={t('noProductOptions')}
          first={can('settings', 'show') && { to: '/settings/sales?path=productOptions', label: t('productOptionAdd') }}
        />
      )}
      {all.length > 0 &&
        lines.map(({ row, isNew, change, remove }, index) => (
          <div key={index} className={styles.option}>
            <OptionFields
              row={row}
              names={isSingle ? ['productEditOption', row.option] : ['productOption', index]}
              options={all.filter(({ _id }) => _id === row.option || !rows.some(({ option }) => option === _id))}
              isSingle={isSingle}
              isTried={isTried}
              isNew={isNew}
              onChange={change}
            />
            {!isSingle && rows.length > 1 && (
              <ActionIcon className={styles.optionRemove} aria-label={t('delete')} onClick={remove}>
                <IconX />
              </ActionIcon>
            )}
          </div>
        ))}
      {!isSingle && rows.length < Math.min(mostOptions, all.length) && (
        <AddRowButton
          ref={addButton}
          id="addMoreOption"
          what={t('productOption')}
          onClick={() => add({ option: '', values: [] })}
        />
      )}
    </Dialog>
  )
})

interface OptionFieldsProps {
  row: OptionRow
  /** The name of its fields, and what tells those of other rows apart. */
  names: readonly [name: string, row: string | number]
  /**
   * The row's own option and those that no other row has taken. Its own must be among them, since
   * the fields look it up here.
   */
  options: ProductOptionRecord[]
  isSingle: boolean
  isNew: boolean
  /** What is missing is marked. */
  isTried: boolean
  /**
   * Gets the whole row, not the changed part. Another option comes with no values, because the old
   * ids belong to the option before it.
   */
  onChange(row: OptionRow): void
}

const OptionFields = observer(function OptionFields({
  row,
  names,
  options,
  isSingle,
  isNew,
  isTried,
  onChange,
}: OptionFieldsProps) {
  // Undefined until an option is chosen; then there are no values to offer, and the field for
  // several values is disabled.
  const option = options.find(({ _id }) => _id === row.option)
  // Serves the option's own name and its values alike, as both carry `i18n`. Reading
  // `language.current` inside the observer has the labels drawn again after a switch.
  const textOf = (option: ProductOptionRecord, { i18n }: { i18n?: ProductOptionRecord['name']['i18n'] }) =>
    optionText(option, i18n, language.current)
  const values = (option?.values ?? []).map(value => ({ value: value._id, label: textOf(option!, value) }))
  // False before the first try to save, and again as soon as the row has a value.
  const error = isTried && row.values.length === 0 && t('fieldRequired')
  const prompt = { value: '', label: t('chooseOne') }
  const [name, rowName] = names
  return (
    <>
      <SelectField
        id={`${name}${rowName}`}
        className={name}
        label={t('productOption')}
        disabled={isSingle}
        autoFocus={isNew}
        prompt={prompt}
        choices={options.map(option => ({ value: option._id, label: textOf(option, option.name) }))}
        value={row.option}
        error={isTried && !row.option && t('fieldRequired')}
        onChange={option => onChange({ option, values: [] })}
      />
      {isSingle ? (
        <SelectField
          id={`${name}Value${rowName}`}
          className={`${name}Value`}
          label={t('productOptionValue')}
          prompt={prompt}
          choices={values}
          value={row.values[0] ?? ''}
          error={error}
          onChange={value => onChange({ ...row, values: value ? [value] : [] })}
        />
      ) : (
        <SeveralField
          id={`${name}Values${rowName}`}
          className={`${name}Value`}
          label={t('productOptionValue')}
          choices={values}
          value={row.values}
          disabled={!option}
          error={error}
          // In the order of the option, however they were ticked.
          onChange={chosen =>
            onChange({ ...row, values: values.map(({ value }) => value).filter(id => chosen.includes(id)) })
          }
        />
      )}
    </>
  )
})
