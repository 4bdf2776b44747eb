/*
 * Shows the name of a deal or project together with its worth and the project linked to it, and
 * lets whoever has the right change name, budget and currency in one form. NameAndBudget hands
 * EditableName a function that builds NameForm, and passes on whether the amount was what somebody
 * pressed. NameForm keeps the typed text in useRecordForm, which turns it into a name and a
 * number, checks it against Named and sends it through the method from the props. whyLocked
 * decides from the record whether the amounts are open to change; the name field does not depend
 * on it.
 */
import { Button, TextInput, UnstyledButton } from '@mantine/core'
import { readAmount, typedAmount } from 'client/platform/numbers'
import { can, canEdit, canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { EditableName } from 'client/record/card/EditableName'
import { useOpenEditor } from 'client/record/card/openEditors'
import { currencies } from 'client/record/fields/choices'
import { currencyName } from 'client/record/names'
import { AmountField } from 'client/ui/AmountField'
import { leavesByEscape } from 'client/ui/escape'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { wrongAmount } from 'client/ui/useTypedAmounts'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import { Amount, OptionalId, record as schemaOf, text } from 'model/platform/schema'
import { nameOf, recordKinds, type StagedKind } from 'model/record/recordKinds'
import { Link } from 'react-router'
import { budgetText } from './customers/StagedPanel'
import { isOpen, type StagedRecord, stagedFacts } from './facts'
import styles from './NameAndBudget.module.css'

interface NameAndBudgetProps {
  kind: StagedKind
  /** `hasOffer` says what it is worth, if it is a deal or was made from one. */
  record: StagedRecord & { hasOffer: boolean }
  /** Takes the amount and the currency only where they were changed. */
  method: MethodTaking<[name: string, id: string, budget?: number, currency?: string]>
}

/** What it is called and how much it is worth. Who may edit it changes both in place. */
export const NameAndBudget = observer(function NameAndBudget(props: NameAndBudgetProps) {
  const { kind, record } = props
  const { module } = recordKinds[kind]
  // An amount says little without its currency, so both rights are needed. If one is missing this
  // is false, and the whole budget line is left out below, label included.
  const budget = canSee(module, 'budget') && canSee(module, 'currency') && budgetText(kind, record)
  return (
    <EditableName
      name={nameOf(kind, record)}
      canEdit={can(module, 'edit')}
      pencilClass="edit_button_name"
      form={(close, isForBudget) => <NameForm {...props} isForBudget={isForBudget} onClose={close} />}
    >
      {edit => (
        <span className={styles.worth}>
          {budget && (
            <span>
              {t('contact.budget')}{' '}
              {edit ? (
                <UnstyledButton className={`edit_info_budget ${styles.budget}`} tabIndex={-1} onClick={edit}>
                  {budget}
                </UnstyledButton>
              ) : (
                <b>{budget}</b>
              )}
            </span>
          )}
          {record.project_id && record.project_name && (
            <span>
              {t('connected_lead_project')}{' '}
              <Link to={recordKinds.project.path + record.project_id}>{record.project_name}</Link>
            </span>
          )}
        </span>
      )}
    </EditableName>
  )
})

/**
 * This checks what means returns, not the raw text, so budget is a number by then. The lower bound
 * lets 0 through, which is what an emptied field becomes, and refuses -5.
 */
const Named = schemaOf({ name: text(), budget: Amount.min(0), currency: OptionalId })

interface NameFormProps extends NameAndBudgetProps {
  /** Somebody has pressed the amount. */
  isForBudget: boolean
  /**
   * Called by the cancel button, by the Escape handling and after a successful save.
   */
  onClose(): void
}

const NameForm = observer(function NameForm({ kind, record, method, isForBudget, onClose }: NameFormProps) {
  const { module } = recordKinds[kind]
  const { ids } = stagedFacts[kind]
  // Serves both as a flag and as text: where it is set it disables the two amount fields and is
  // shown beneath them as the reason.
  const locked = whyLocked(record)
  // Pressing the amount opens the form even where that field will be missing or disabled, and a
  // disabled input cannot take the focus. In these cases the name field gets it, since its
  // autoFocus is the exact opposite of this value.
  const startsAtBudget = isForBudget && !locked && canEdit(module, 'budget') && canEdit(module, 'currency')
  const form = useRecordForm({
    start: { name: nameOf(kind, record), budget: typedAmount(record.budget ?? 0), currency: record.currency ?? '' },
    schema: Named,
    // A blank amount, even one of spaces only, counts as 0 and so takes the budget away instead of
    // being refused. Other text goes through readAmount.
    means: ({ name, budget, currency }) => ({ name, currency, budget: budget.trim() ? readAmount(budget) : 0 }),
    wrong: {
      // The deal uses the older word in its text keys: a deal gives lead.ad_bos_ola_bilmez, a
      // project gives project.ad_bos_ola_bilmez.
      name: () => t(`${kind === 'deal' ? 'lead' : 'project'}.ad_bos_ola_bilmez`),
      budget: wrongAmount,
    },
    method,
    // The order must match the tuple of method. Name and id are sent each time, the amounts only
    // if touched: after a mere renaming the call gets the name, the id, undefined and undefined.
    // Thus a new name does not write back an amount that a colleague has changed since the form
    // was opened.
    args: ({ name, budget, currency }, touched) => [
      name,
      record._id,
      touched('budget') ? budget : undefined,
      touched('currency') ? currency : undefined,
    ],
    done: kind === 'deal' ? 'lead.ad_redakte_olundu' : 'project.ad_redakte_olundu',
    onSaved: onClose,
  })
  useOpenEditor(form.isTyped)
  return (
    <form
      ref={form.element}
      className={styles.form}
      noValidate
      onSubmit={event => {
        // Without this the browser would submit the form itself and load the page anew, and the
        // typed text would be gone.
        event.preventDefault()
        void form.submit()
      }}
      onKeyDown={leavesByEscape(form.isTyped, onClose)}
    >
      <div inert={form.isHeld} className={styles.fields}>
        <TextInput
          id={ids.name}
          className={styles.long}
          label={t(kind === 'deal' ? 'lead.sozlesme_ad' : 'projectname')}
          autoComplete="off"
          spellCheck={false}
          autoFocus={!startsAtBudget}
          {...form.field('name')}
        />
        {canEdit(module, 'budget') && canEdit(module, 'currency') && (
          <>
            <AmountField
              id={ids.budget}
              label={t('lead.budce')}
              disabled={!!locked}
              autoFocus={startsAtBudget}
              {...form.field('budget')}
              onFocus={event => event.currentTarget.select()}
            />
            <SelectField
              id="currency"
              label={t('product.currency')}
              disabled={!!locked}
              {...form.field('currency')}
              choices={currencies()}
              nameOfMissing={currencyName(record.currency)}
            />
            {locked && <p className={styles.locked}>{locked}</p>}
          </>
        )}
      </div>
      <div className={styles.foot}>
        <SaveButton type="submit" className={ids.saveName} busy={form.busy}>
          {t('accounts.save')}
        </SaveButton>
        <Button variant="subtle" color="gray" className="editable-cancel" disabled={form.busy} onClick={onClose}>
          {t('cancel')}
        </Button>
      </div>
    </form>
  )
})

/** What is closed stays as it was, and an offer says what its deal is worth. */
function whyLocked(record: NameAndBudgetProps['record']) {
  // Being closed is asked first, so a closed record that also has an offer gives the closing as
  // its reason. An open one without an offer gives undefined, which unlocks the fields.
  if (!isOpen(record)) return t('budgetIsLocked')
  return record.hasOffer ? t('currency_and_budget_only_edited_offer') : undefined
}
