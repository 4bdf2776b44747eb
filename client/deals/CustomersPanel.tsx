import { TextInput } from '@mantine/core'
import { companyForm } from 'client/companies/form'
import { contactForm } from 'client/contacts/form'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { QuickAddDialog, useQuickAdd } from 'client/record/add/QuickAddDialog'
import type { FieldProps } from 'client/record/fields/field'
import { buyerPickers } from 'client/record/fields/pickerKinds'
import { type PickedRecord, RecordPicker, type Suggestion } from 'client/record/fields/RecordPicker'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Panel } from 'client/ui/Panel'
import { useSteady } from 'client/ui/useSteady'
import { observer } from 'mobx-react-lite'

interface CustomersPanelProps {
  /** Stands at the end of the fields' ids. */
  kind: 'lead' | 'project'
  form: {
    typed: { contacts: PickedRecord | null; company: PickedRecord | null }
    field(name: 'voen'): FieldProps
    set(name: 'contacts' | 'company', picked: PickedRecord | null): void
    set(name: 'voen', typed: string): void
  }
  /** Where the deal comes from: most often that is where its customer comes from. */
  source?: FieldProps
}

/** Whom a new deal or project is made with. */
export const CustomersPanel = observer(function CustomersPanel({ kind, form, source }: CustomersPanelProps) {
  const newContact = useQuickAdd()
  const newCompany = useQuickAdd()
  const { contacts, company } = form.typed
  const mayAddContact = can('contacts', 'add')
  const mayAddCompany = can('companies', 'add')

  /** Whoever works for a company buys for it. */
  const pickContact = useSteady(
    (contact: PickedRecord | null, suggestion?: Suggestion & { companyname?: string; companyvoen?: string }) => {
      form.set('contacts', contact)
      if (!suggestion?.company || !suggestion.companyname) return
      form.set('company', { id: suggestion.company, name: suggestion.companyname })
      form.set('voen', suggestion.companyvoen ?? '')
    },
  )
  const pickCompany = useSteady((company: PickedRecord | null, suggestion?: Suggestion & { voen?: string }) => {
    form.set('company', company)
    if (suggestion?.voen) form.set('voen', suggestion.voen)
  })
  const take = (name: 'contacts' | 'company') => (added: PickedRecord, itsSource?: string) => {
    form.set(name, added)
    if (source?.value === 'none' && itsSource) source.onChange(itsSource)
  }
  return (
    <Panel title={t('lead_clients')}>
      <FieldGrid>
        {can('contacts', 'show') && (
          <RecordPicker
            kind="contact"
            id={`contact_name_${kind}`}
            names={buyerPickers.contact}
            withinId={company?.id}
            onAddNew={mayAddContact ? newContact.open : undefined}
            value={contacts}
            onChange={pickContact}
          />
        )}
        {can('companies', 'show') && (
          <RecordPicker
            kind="company"
            id={`company_name_${kind}`}
            names={buyerPickers.company}
            withinId={contacts?.id}
            onAddNew={mayAddCompany ? newCompany.open : undefined}
            value={company}
            onChange={pickCompany}
          />
        )}
        <TextInput id={`voen_${kind}`} label={t('sms.company_voen')} autoComplete="off" {...form.field('voen')} />
      </FieldGrid>
      {mayAddContact && (
        <QuickAddDialog
          {...newContact.dialog}
          spec={contactForm}
          also={{ company: company?.id ?? null }}
          source={source?.value}
          onAdded={take('contacts')}
        />
      )}
      {mayAddCompany && (
        <QuickAddDialog
          {...newCompany.dialog}
          spec={companyForm}
          also={{ contacts: contacts ? [contacts.id] : [] }}
          source={source?.value}
          onAdded={take('company')}
        />
      )}
    </Panel>
  )
})
