/*
 * Supplies the choices for fields that pick a person, a group or an entry of a list, and the
 * select fields that show them. `dictionaries` describes each list in the same shape, so that
 * `DictionarySelect` can draw whichever one `of` names. The functions that return choices only
 * read the client's collections; bringing the data is left to the subscriptions that the
 * components make. Choices and names are read while drawing, inside `observer`.
 */
import {
  Branches,
  Contact_Category,
  Countries,
  Fail_Reason,
  Manufacturers,
  ProductCategories,
  Stores,
  Suppliers,
  Taxes,
  User_Groups_Data,
  Users,
  Users_Companies_Categories,
  Users_Contact_Categories_Local,
  Users_Contact_Sources,
} from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { language, type TextKey, t } from 'client/platform/texts'
import { type Choice, SelectField, type SelectFieldProps } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { fullName } from 'model/userHelpers'
import { withAddNew } from './AddNew'
import { categoryName, failReasonName, groupName, personName, sourceName } from './names'

/**
 * The selects below work out these two props themselves, so callers cannot pass them.
 */
type ChoiceProps = Omit<SelectFieldProps, 'choices' | 'nameOfMissing'>

const byName = { sort: { name: 1 } } as const
const byValue = { sort: { value: 1 } } as const
/**
 * -1 sorts downwards, so an entry that was just added stands at the top of its list.
 */
const newestFirst = { sort: { createdAt: -1 } } as const

/** Everybody in the company, as choices: first the person who chooses, since most of what one adds is one's own. */
export function people(): Choice[] {
  const everybody = Users.find({}, { sort: { 'profile.firstname': 1, 'profile.lastname': 1 } })
  const isMe = ({ _id }: { _id: string }) => _id === login.userId
  // Both filters keep the order by name. With A, B and C sorted and B logged in, the result is B,
  // A, C; if nobody matches the login, the order is plainly by name.
  return [...everybody.filter(isMe), ...everybody.filter(user => !isMe(user))].map(user => ({
    value: user._id,
    label: fullName(user),
  }))
}

/** Who is responsible. Somebody who has left the company stays until another person is chosen. */
export const PersonSelect = observer(function PersonSelect(props: ChoiceProps) {
  // `label` stands before the spread, so a caller can replace it; what follows the spread is
  // fixed. Where the value gives no name, the text that asks for a choice is used instead.
  return (
    <SelectField
      label={t('contact.responsibleUser')}
      {...props}
      choices={people()}
      nameOfMissing={personName(props.value) || t('contact.cavabdeh_sec')}
    />
  )
})

/** Everybody, and each group. */
export const groups = (): Choice[] => [
  { value: 'none', label: t('company.herkes') },
  ...User_Groups_Data.find({}, byName).map(named),
]

/** Who can see a record: everybody, or one group. */
export const GroupSelect = observer(function GroupSelect(props: ChoiceProps) {
  // `groups` only reads what the collection holds already, so the subscription has to be made
  // here.
  useSubscription('user_group_settings')
  return (
    <SelectField label={t('contact.groupId')} {...props} choices={groups()} nameOfMissing={groupName(props.value)} />
  )
})

/**
 * `groups` above uses this constant before it is declared. That works because it is read when
 * `groups` is called, which must not happen while the module is still loading.
 */
const named = ({ _id, name }: { _id: string; name: string }) => ({ value: _id, label: name })
const valued = ({ _id, value }: { _id: string; value: string }) => ({ value: _id, label: value })

/**
 * The common shape of all lists. `nameOf` is separate from `choices` because a record may hold an
 * id that the choices do not offer.
 */
interface Dictionary {
  label: TextKey
  /** Stands for no choice. */
  prompt: { value: string; label: TextKey }
  nameOf(id: string): string | undefined
  /** Brings its entries, for as long as the screen stands that uses them. */
  useEntries(): unknown
  choices(): Choice[]
}

/** What a record can be given from the lists of the company and of the service. */
export const dictionaries = {
  contactCategory: {
    label: 'contact.kateqoria',
    prompt: { value: '', label: 'contact.kateqoria_sec' },
    nameOf: categoryName,
    // The categories come from two subscriptions, the shared ones and a separate set for contacts;
    // the shared ones are asked for by language.
    useEntries() {
      useSubscription('contactCategory', language.current)
      useSubscription('thisContactUserCategory')
    },
    // Shared categories come first, in order of their index, then those of the second collection
    // by their text. The latter keep it in `value` instead of `name`, hence `valued`.
    choices: () => [...sharedCategories(), ...Users_Contact_Categories_Local.find({}, byValue).map(valued)],
  },
  companyCategory: {
    label: 'contact.kateqoria',
    prompt: { value: '', label: 'contact.kateqoria_sec' },
    nameOf: categoryName,
    useEntries() {
      useSubscription('contactCategory', language.current)
      useSubscription('thisCompaniesUserCategory')
    },
    // Built like the contact categories, with the same shared part but another collection after
    // it.
    choices: () => [...sharedCategories(), ...Users_Companies_Categories.find({}, byValue).map(valued)],
  },
  source: {
    label: 'contact.contactSource',
    prompt: { value: 'none', label: 'contact.menbeyi_sec' },
    nameOf: sourceName,
    useEntries: () => useSubscription('thisContactSources'),
    choices: () => Users_Contact_Sources.find({}, byValue).map(valued),
  },
  failReason: {
    label: 'lead.ugursuzluq_sebebi',
    prompt: { value: 'none', label: 'profile.sebeb_sec' },
    nameOf: failReasonName,
    useEntries: () => useSubscription('thisLeadFailes'),
    choices: () => Fail_Reason.find({}, byName).map(named),
  },
  productCategory: {
    label: 'product.category',
    prompt: { value: '', label: 'product.chooseCategory' },
    nameOf: id => ProductCategories.get(id)?.name,
    useEntries: () => useSubscription('productCategory.all'),
    choices: () => ProductCategories.find({}, newestFirst).map(named),
  },
  tax: {
    label: 'product.vergi_novu',
    prompt: { value: '', label: 'chooseTaxType' },
    nameOf: id => Taxes.get(id)?.name,
    useEntries: () => useSubscription('tax.all'),
    // The rate is part of the label: a tax named "X" with percent 18 reads "X (18%)".
    choices: () =>
      Taxes.find({}, newestFirst).map(({ _id, name, percent }) => ({
        value: _id,
        label: `${name} (${percent}%)`,
      })),
  },
  manufacturer: {
    label: 'manufacturer',
    prompt: { value: '', label: 'choose_manufacturer' },
    nameOf: id => Manufacturers.get(id)?.name,
    useEntries: () => useSubscription('all.manufacturer'),
    choices: () => Manufacturers.find({}, newestFirst).map(named),
  },
  supplier: {
    label: 'supplier',
    prompt: { value: '', label: 'choose_supplier' },
    nameOf: id => Suppliers.get(id)?.name,
    useEntries: () => useSubscription('all.suppliers.for.select'),
    choices: () => Suppliers.find({}, byName).map(named),
  },
  country: {
    label: 'product_country',
    prompt: { value: '', label: 'choose_country' },
    nameOf: id => Countries.get(id)?.name,
    useEntries: () => useSubscription('countries'),
    choices: () => Countries.find({}, byName).map(named),
  },
  /** Under the branches that they belong to. */
  store: {
    label: 'branch_and_store',
    prompt: { value: '', label: 'choose_branch_and_store' },
    nameOf: id => Stores.get(id)?.name,
    useEntries() {
      useSubscription('getBranchesForSelect')
      useSubscription('getStoresForSelect')
    },
    // The arrow puts off reading `storesOfBranches`, which is declared further down. Naming the
    // function here directly would throw while the module loads.
    choices: () => storesOfBranches(),
  },
} satisfies Record<string, Dictionary>
/**
 * `satisfies` checks the shape but keeps the exact keys, so this is a union of the names above and
 * not just `string`.
 */
export type DictionaryName = keyof typeof dictionaries

/**
 * Goes by branches, not by stores: a store that two branches list appears twice with the same
 * value, under different groups, and one that no branch lists does not appear. A branch without
 * settings adds nothing.
 */
export const storesOfBranches = (): Choice[] =>
  Branches.find({}, byName).flatMap(({ name, settings }) =>
    (settings?.stores ?? []).flatMap(id => {
      // A branch may name a store that the client does not hold, for instance while the stores are
      // still arriving; the empty array makes `flatMap` skip it.
      const store = Stores.get(id)
      return store ? { value: id, label: store.name, group: `${t('branch')} – ${name}` } : []
    }),
  )

/**
 * Used by the categories of both contacts and companies, so a change here shows in both.
 */
const sharedCategories = (): Choice[] => Contact_Category.find({}, { sort: { index: 1 } }).map(named)

interface DictionarySelectProps extends ChoiceProps {
  /** Which list; the same one as long as the field stands. */
  of: DictionaryName
  /** Other entries, before those of the list. */
  entries?: readonly Choice[]
  /** Draws a "+" that opens the dialog for a new entry. */
  onAddNew?(): void
}

/**
 * A caller can replace the label and the prompt, which stand before the spread. `entries` go ahead
 * of the list's own choices, and a missing or empty name is passed on as `undefined`.
 */
export const DictionarySelect = observer(function DictionarySelect({
  of,
  entries = [],
  onAddNew,
  ...props
}: DictionarySelectProps) {
  // The type widens the chosen entry to `Dictionary`, so that all lists are called in the same
  // way.
  const { label, prompt, nameOf, useEntries, choices }: Dictionary = dictionaries[of]
  // This is a hook, and the number of subscriptions depends on the list: 'source' makes one,
  // 'contactCategory' two. React needs the same hooks at each draw, which is why `of` must not
  // change while the field stands.
  useEntries()
  return (
    <SelectField
      label={t(label)}
      prompt={{ value: prompt.value, label: t(prompt.label) }}
      {...props}
      inputContainer={withAddNew(onAddNew)}
      choices={[...entries, ...choices()]}
      nameOfMissing={nameOf(props.value) || undefined}
    />
  )
})
