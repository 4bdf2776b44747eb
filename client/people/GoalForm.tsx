/*
 * Shows one dialog for both a new monthly sales goal and a change to an old one; whether `goal` is
 * given decides which. Amount and count are typed as text and turned into numbers by `means`. A
 * new goal is sent whole, an old one as its touched fields. After a save the dialog closes and the
 * caller hears whose goal it is, which may be somebody other than the person whose goals were
 * open.
 */
import { TextInput } from '@mantine/core'
import { Users } from 'client/platform/collections'
import { readAmount, typedAmount } from 'client/platform/numbers'
import { type TextKey, t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { PersonSelect } from 'client/record/fields/selects'
import { currencyName, ownCurrency } from 'client/record/names'
import { AmountField } from 'client/ui/AmountField'
import { MonthField } from 'client/ui/MonthField'
import { required } from 'client/ui/required'
import { SelectField } from 'client/ui/SelectField'
import { wrongAmount } from 'client/ui/useTypedAmounts'
import { observer } from 'mobx-react-lite'
import { goalTypes, type SalesGoalRecord } from 'model/people/goals'
import { GoalForm as GoalSchema } from 'model/people/peopleMethods'
import { showDate } from 'model/platform/dates'

interface GoalFormProps {
  /** Left out: a new one. */
  goal?: SalesGoalRecord
  /** Whose goals are open. */
  userId: string
  /** Hears whose goal it is. */
  onSaved(userId: string): void
  opened: boolean
  onClose(): void
}

/**
 * The keys are more than captions: the edit goes through them to collect what was touched, so a
 * field left out here would not be sent. `satisfies` checks the texts and still keeps the exact
 * keys for the types below.
 */
const labels = {
  name: 'goalName',
  goalType: 'goalType',
  assigned: 'assigned',
  amount: 'lead_amount',
  count: 'lead_count',
  monthAndYear: 'monthYear',
} as const satisfies Record<string, TextKey>

/** What somebody should sell in a month. */
export const GoalForm = observer(function GoalForm({ goal, userId, onSaved, opened, onClose }: GoalFormProps) {
  // An old goal keeps its person even when Users no longer has him. A new one starts with the
  // current month, written as two digits, a point and the year.
  const form = useRecordForm({
    start: {
      name: goal?.name ?? '',
      goalType: goal?.goalType ?? 'wonlead',
      // For somebody who has left there are no new ones.
      assigned: goal?.assigned ?? Users.get(userId)?._id ?? '',
      amount: typedAmount(goal?.amount),
      count: typedAmount(goal?.count),
      monthAndYear: goal?.monthAndYear ?? showDate(new Date(), 'MM.YYYY'),
    },
    schema: GoalSchema,
    // The fields hold text, so both numbers are read back here; typedAmount in `start` goes the
    // other way.
    means: typed => ({ ...typed, amount: readAmount(typed.amount), count: readAmount(typed.count) }),
    labels,
    wrong: {
      // An empty field gets the message that names it, while other kinds of error are left to
      // wrongAmount, which knows about numbers.
      amount: type => (type === 'required' ? required(t(labels.amount)) : wrongAmount(type)),
      count: type => (type === 'required' ? required(t(labels.count)) : wrongAmount(type)),
    },
    // The reason of this error is used as the name of a field: reason 'name' gives { name: text },
    // and the message stands at that field. Other errors give false and mark no field here.
    refused: ({ error, reason = '' }) => error === 'already_exists_salesGoal' && { [reason]: t(error) },
    nameField: 'name',
    add: { method: 'add.salesGoal', args: typed => [typed], done: 'settings.elave_edildi' },
    edit: goal && {
      method: 'edit.salesGoal',
      // If the amount alone was changed to 500, this returns [goal._id, { amount: 500 }]. Leaving
      // out untouched fields keeps the save from writing back old values over what somebody else
      // may have changed meanwhile.
      args(typed, isTouched) {
        const touched = (Object.keys(labels) as (keyof typeof labels)[]).filter(isTouched)
        return [goal._id, Object.fromEntries(touched.map(name => [name, typed[name]]))]
      },
      done: 'settings.redakte_edildi',
    },
    // The person is taken from the saved record and not from the userId prop, since the form lets
    // one assign the goal to somebody else.
    onSaved({ record }) {
      onClose()
      onSaved(record.assigned)
    },
  })
  // The fixed props come after form.field and win over props of the same name.
  const field = (name: keyof typeof labels) => ({
    ...form.field(name),
    name,
    label: t(labels[name]),
    required: true,
    autoComplete: 'off',
  })
  return (
    <FormDialog
      id={goal ? 'salesGoalEditModal' : 'salesGoalAddModal'}
      formId={goal ? 'salesGoalEditModalForm' : 'salesGoalAddModalForm'}
      saveId={goal ? 'button_form_submit_salesGoal_edit' : 'button_form_submit_salesGoal'}
      form={form}
      title={t(goal ? 'editGoal' : 'newGoal')}
      save={t(goal ? 'settings.edit' : 'users.add')}
      isEdit={!!goal}
      guardsText
      opened={opened}
      onClose={onClose}
    >
      <TextInput data-autofocus {...field('name')} />
      <SelectField {...field('goalType')} choices={goalTypes.map(type => ({ value: type, label: t(type) }))} />
      <PersonSelect {...field('assigned')} />
      <AmountField
        {...field('amount')}
        rightSection={currencyName(goal?.currency ?? ownCurrency())}
        rightSectionWidth={48}
      />
      <AmountField isWhole {...field('count')} />
      <MonthField id="monthAndYearDate" {...field('monthAndYear')} />
    </FormDialog>
  )
})
