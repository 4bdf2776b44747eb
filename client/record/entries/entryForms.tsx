/*
 * Describes the add and edit forms of the company's lists as data for `entryForm`, which turns
 * each description into a component. A description names the schema, the fields and, for either
 * dialog, its texts, element ids and method. What is typed is gathered by path into an entry, and
 * `args` then lays that entry out in the order its method takes. That order differs from method to
 * method, so it has to be checked for each one. Lists that are alike share the helpers `value`,
 * `productList` and `financeCategory`.
 */
import type { TextKey } from 'client/platform/texts'
import { OwnId, record } from 'model/platform/schema'
import { TagRecord } from 'model/record/dictionaries'
import {
  EntryName,
  FailReasonEntry,
  FinanceCategoryEntry,
  MerchantEntry,
  NamedEntry,
  ProductCategoryEntry,
  TaxEntry,
} from 'model/record/entryMethods'
import { entryForm } from './EntryForm'

/**
 * For the lists that keep an entry's name under `value` and not under `name`: both kinds of
 * categories, and sources.
 */
const ValueEntry = record({ _id: OwnId, value: EntryName })

/**
 * The single field of those lists. It has no `max`, so the form's default of 100 characters holds,
 * where many other names here stop at 50. The input is called differently in the two dialogs.
 */
const value = (label: TextKey) => ({
  path: 'value',
  label,
  input: { add: 'groupname', edit: 'edit_value_category_name' },
})

/**
 * Keys of the messages after saving, shared by lists that have no wording of their own.
 */
const added = 'settings.elave_edildi'
const edited = 'contact.melumat_redakte'

/** Lists whose parts are all named after one word. */
const productList = (
  word: 'manufacturer' | 'sizeType' | 'storeType',
  texts: Record<'label' | 'add' | 'edit', TextKey>,
) =>
  entryForm({
    schema: NamedEntry,
    fields: [{ path: 'name', label: texts.label, input: `${word}Name`, max: 50 }],
    add: {
      id: `${word}AddModal`,
      title: texts.add,
      done: added,
      formClass: `${word}Add`,
      saveId: {
        manufacturer: 'button_add_manufacturer',
        sizeType: 'button_add_size_type',
        storeType: 'button_add_store_type',
      }[word],
      method: `add.${word}`,
      // The entry goes whole, as one argument.
      args: entry => [entry],
    },
    edit: {
      id: `${word}EditModal`,
      title: texts.edit,
      done: edited,
      formClass: `${word}Edit`,
      saveId: word === 'manufacturer' ? 'button_edit_manufacturer' : 'button_edit',
      method: `edit.${word}`,
      // Here the changed fields come first and the id second: { _id: '7', name: 'Large' } becomes
      // [{ name: 'Large' }, '7']. The finance categories below take them the other way round.
      args: ({ _id, name }) => [{ name }, _id],
    },
  })

/** Categories of expenses and of incomes share their words. */
const financeCategory = (kind: 'Expense' | 'Income') => {
  // The small word builds element ids and text keys, the capital `kind` builds method names:
  // 'Expense' gives 'expenseCategoryAdd' as the form's id and 'addExpenseCategory' as the method.
  const word = kind === 'Expense' ? 'expense' : 'income'
  return entryForm({
    schema: FinanceCategoryEntry,
    fields: [
      { path: 'name', label: 'expense.categoryName', input: 'name', max: 50 },
      { path: 'description', label: 'expense.categoryDescription', input: 'description', max: 200, isOptional: true },
    ],
    add: {
      id: `${word}CategoryAdd`,
      title: `${word}.categoryAdd`,
      done: added,
      formClass: `${word}CategoryAdd`,
      saveId: 'button_add_category',
      method: `add${kind}Category`,
      // The description is optional but not dropped when blank: the form hands it to the schema as
      // an empty string.
      args: category => [category],
    },
    edit: {
      id: `${word}CategoryEdit`,
      title: 'edit_widget',
      done: edited,
      formClass: `${word}CategoryEdit`,
      saveId: 'button_edit_category',
      method: `edit${kind}Category`,
      // The id comes first, then the fields in one object. Both fields are sent each time, not
      // just the one that was changed.
      args: ({ _id, name, description }) => [_id, { name, description }],
    },
  })
}

/** The forms for entries of the company's lists. */
export const entryForms = {
  contactCategory: entryForm({
    schema: ValueEntry,
    fields: [value('cateqory.name_catigory')],
    nameless: 'settings.bolmeni_duzgun_doldurun',
    add: {
      id: 'myModalContactCategoriesAdd',
      title: 'cateqory.user_categories_add_title',
      done: 'settings.kategoriya_yaradildi',
      formClass: 'add_user_group',
      saveId: 'button_add_contact_categories',
      method: 'addNewContactCategories',
      // The value comes first, the id after it; editing swaps the two. The `_id` does not come
      // from the form, which puts one in just for an entry that is already there.
      args: ({ _id, value }) => [value, _id],
    },
    edit: {
      id: 'myModalEdit',
      title: 'cateqory.user_categories_edit_title',
      done: 'settings.kategoriya_redakte',
      formClass: 'edit_group_users_name',
      saveId: 'button_edit',
      method: 'editUserCategories',
      // The id first, and here it is the one of the entry being edited, which the form adds to the
      // typed values.
      args: ({ _id, value }) => [_id, value],
    },
  }),
  companyCategory: entryForm({
    schema: ValueEntry,
    fields: [value('cateqory.name_catigory')],
    nameless: 'settings.bolmeni_duzgun_doldurun',
    add: {
      id: 'myModalCompanyCategoriesAdd',
      title: 'cateqory.company_categories_add_title',
      done: 'settings.kategoriya_yaradildi',
      formClass: 'add_user_group_companies',
      saveId: 'button_add2',
      method: 'addNewCompaniesCategories',
      // The same order as for contact categories, though the method is another: the value, then
      // the id.
      args: ({ _id, value }) => [value, _id],
    },
    edit: {
      id: 'myModalEdit2',
      title: 'cateqory.company_categories_edit_title',
      done: 'settings.kategoriya_redakte',
      formClass: 'edit_group_users_name_companies',
      saveId: 'button_edit2',
      method: 'editUserCategoriesCompanies',
      // The id leads again, then the bare value and no object around it.
      args: ({ _id, value }) => [_id, value],
    },
  }),
  source: entryForm({
    schema: ValueEntry,
    fields: [value('sources.name_sources')],
    nameless: 'settings.bolmeni_duzgun_doldurun',
    add: {
      id: 'myModalContactSourcesAdd',
      title: 'sources.contact_sources_add_title',
      done: 'settings.menbe_yaradildi',
      formClass: 'add_contact_source',
      saveId: 'button_add_contact_sources',
      method: 'addNewContactSources',
      // Sources follow the categories: the value before the id when adding.
      args: ({ _id, value }) => [value, _id],
    },
    edit: {
      id: 'myModalEdit',
      title: 'sources.contact_sources_edit_title',
      done: 'settings.menbe_redakte',
      formClass: 'edit_group_users_name',
      saveId: 'button_edit',
      method: 'editContactSources',
      // And the id before the value when editing.
      args: ({ _id, value }) => [_id, value],
    },
  }),
  failReason: entryForm({
    schema: FailReasonEntry,
    fields: [{ path: 'name', label: 'settings.sebeb', input: { add: 'fail_reason', edit: 'edit_value_reason' } }],
    nameless: 'settings.sebeb_bos_ola_bilmez',
    add: {
      id: 'myModalLeadAddReason',
      title: 'settings.sebebinElaveOlunmasi',
      done: 'settings.add_lead_fail_text',
      formClass: 'add_lead_fail',
      saveId: 'button_add',
      method: 'addLeadFail',
      // The whole reason is one argument, unlike in the edit dialog below, which takes it apart.
      args: reason => [reason],
    },
    edit: {
      id: 'myModalEdit',
      title: 'settings.sebebinredaktesi',
      done: 'settings.edit_lead_fail_text',
      formClass: 'edit_lead_reason_form',
      saveId: 'button_edit',
      method: 'editLeadReason',
      // Two plain arguments: the name is not wrapped in an object, as it is for merchants.
      args: ({ _id, name }) => [_id, name],
    },
  }),
  tag: entryForm({
    schema: TagRecord,
    fields: [{ path: 'name', label: 'settings.name_tag', input: { add: 'tagsName', edit: 'newTagName' }, max: 50 }],
    exists: 'settings.movcud_teq',
    add: {
      id: 'myModalAdd',
      title: 'settings.tag_add_title',
      done: 'settings.teq_elave',
      formClass: 'add_user_tags',
      method: 'addTag',
      // The tag goes as the schema gives it, with no part picked out.
      args: tag => [tag],
    },
    edit: {
      id: 'myModalEdit',
      title: 'settings.tag_edit_title',
      done: 'settings.teq_redakte',
      formClass: 'edit_tag_name',
      method: 'editTag',
      // Just the id and the new name are sent; whatever else `TagRecord` may hold stays out of an
      // edit.
      args: ({ _id, name }) => [_id, name],
    },
  }),
  manufacturer: productList('manufacturer', {
    label: 'manufacturername',
    add: 'manufacturerAdd',
    edit: 'editmanufacturer',
  }),
  sizeType: productList('sizeType', {
    label: 'product.sizeTypename',
    add: 'product.sizeTypeAdd',
    edit: 'settings.editsizeType',
  }),
  storeType: productList('storeType', {
    label: 'storeTypename',
    add: 'product.storeTypeAdd',
    edit: 'editstoreType',
  }),
  tax: entryForm({
    schema: TaxEntry,
    fields: [
      { path: 'name', label: 'product.taxname', input: 'taxName', max: 50 },
      { path: 'percent', label: 'product.taxpercent', input: 'taxPercent', isPercent: true },
    ],
    add: {
      id: 'taxAddModal',
      title: 'product.taxAdd',
      done: 'product.taxAdded',
      formClass: 'taxAdd',
      saveId: 'button_add_tax_add',
      method: 'tax.add',
      // `percent` is no longer the typed text here: the form has put it through `readPercent`
      // before the schema sees it.
      args: tax => [tax],
    },
    edit: {
      id: 'taxEditModal',
      title: 'settings.editTax',
      done: edited,
      formClass: 'taxEdit',
      saveId: 'button_edit',
      crossId: 'taxEditClose',
      method: 'tax.edit',
      // Fields first, id last, as for the product lists. Name and percentage go together even if
      // one of them is unchanged.
      args: ({ _id, name, percent }) => [{ name, percent }, _id],
    },
  }),
  productCategory: entryForm({
    schema: ProductCategoryEntry,
    fields: [{ path: 'name', label: 'product.categoryname', input: 'productCategoryName', max: 50 }],
    more: {
      link: 'addTranslation',
      fields: [
        { path: 'namei18n.az', label: 'AZ', input: 'nameAZ', max: 50, isOptional: true },
        { path: 'namei18n.en', label: 'EN', input: 'nameEN', max: 50, isOptional: true },
        { path: 'namei18n.ru', label: 'RU', input: 'nameRU', max: 50, isOptional: true },
      ],
      ids: {
        add: { link: 'addTranslation', closed: 'categoryAddTranslationDiv', open: 'categoryTranslationsDiv' },
        edit: { link: 'addTranslationEdit', closed: 'addTranslationEditDiv', open: 'translationsEditDiv' },
      },
    },
    add: {
      id: 'productCategoryAddModal',
      title: 'product.categoryAdd',
      done: 'product.categoryAdded',
      formClass: 'productCategoryAdd',
      saveId: 'button_edit',
      method: 'productCategory.add',
      // Translations sit in one object under `namei18n`, and blank ones are left out: with the
      // name 'Chairs' and EN alone filled in, the form hands the schema { name: 'Chairs',
      // namei18n: { en: 'Chairs' } }.
      args: category => [category],
    },
    edit: {
      id: 'productCategoryEditModal',
      title: 'cateqory.product_categories_edit_title',
      done: 'settings.kategoriya_redakte',
      formClass: 'productCategoryEdit',
      saveId: 'button_edit',
      crossId: 'categoryEditClose',
      method: 'productCategory.edit',
      // Goes whole, so the `_id` travels inside the object and not as an argument of its own. A
      // translation that somebody has emptied is missing from `namei18n`, and with all three empty
      // the form sets no `namei18n` at all.
      args: category => [category],
    },
  }),
  expenseCategory: financeCategory('Expense'),
  incomeCategory: financeCategory('Income'),
  merchant: entryForm({
    schema: MerchantEntry,
    fields: [{ path: 'name', label: 'merchant.name', input: 'name', max: 50 }],
    exists: 'exist_merchant',
    taken: 'checkExistMerchant',
    add: {
      id: 'merchantAdd',
      title: 'merchant.add',
      done: added,
      formClass: 'merchantAdd',
      saveId: 'button_add_merchant',
      method: 'addMerchant',
      // `taken` has usually told by now whether the name exists, but the refusal of the method
      // itself is still handled, with the same `exists` text.
      args: merchant => [merchant],
    },
    edit: {
      id: 'merchantEdit',
      title: 'merchant.edit',
      done: edited,
      formClass: 'merchantEdit',
      saveId: 'button_edit_merchant',
      method: 'editMerchant',
      // The id comes first and the name is wrapped in an object. An unchanged name is not asked
      // about while typing, so an entry does not clash with itself.
      args: ({ _id, name }) => [_id, { name }],
    },
  }),
}
/**
 * Taken from the keys above, so a form added there can be named in `addingTo` without a second
 * list to keep.
 */
export type EntryFormName = keyof typeof entryForms
