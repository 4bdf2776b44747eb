import { TextInput } from '@mantine/core'
import { companyForm } from 'client/companies/form'
import { contactForm } from 'client/contacts/form'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { QuickAddDialog, useQuickAdd } from 'client/record/add/QuickAddDialog'
import type { AddedRecord } from 'client/record/add/useAddForm'
import type { FieldProps } from 'client/record/fields/field'
import { buyerPickers } from 'client/record/fields/pickerKinds'
import { type PickedRecord, RecordPicker, type Suggestion } from 'client/record/fields/RecordPicker'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Panel } from 'client/ui/Panel'
import { useSteady } from 'client/ui/useSteady'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'

interface CustomersPanelProps {
  /** Stands at the end of the fields' ids. */
  kind: 'lead' | 'project'
  form: {
    typed: { contacts: PickedRecord | null; company: PickedRecord | null; voen: string }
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

  /** The tax number that came with the company: it goes with it, too. */
  const { voen } = form.typed
  const taken = useRef(voen)
  const takeCompany = useSteady((company: PickedRecord | null, itsNumber: string = '') => {
    form.set('company', company)
    if (itsNumber || voen === taken.current) form.set('voen', itsNumber)
    taken.current = itsNumber
  })
  /** The company that came with the contact goes with him. One that somebody has chosen stays, with its people alone. */
  const came = useRef(contacts ? company?.id : undefined)
  const chosen = company?.id === came.current ? undefined : company?.id
  /** Whoever works for a company buys for it. */
  const pickContact = useSteady(
    (contact: PickedRecord | null, suggestion?: Suggestion & { companyname?: string; companyvoen?: string }) => {
      form.set('contacts', contact)
      const { company: id, companyname: name, companyvoen } = suggestion ?? {}
      if (id && name) {
        if (id !== chosen) came.current = id
        takeCompany({ id, name }, companyvoen)
      } else if (company && !chosen && contact?.id !== contacts?.id) takeCompany(null)
    },
  )
  const pickCompany = useSteady((company: PickedRecord | null, suggestion?: Pick<Suggestion, 'voen'>) => {
    came.current = undefined
    takeCompany(company, suggestion?.voen)
  })
  function takeSource({ contactSource }: AddedRecord) {
    if (source?.value === 'none' && contactSource) source.onChange(contactSource)
  }
  return (
    <Panel title={t('lead_clients')}>
      <FieldGrid>
        {can('contacts', 'show') && (
          <RecordPicker
            kind="contact"
            id={`contact_name_${kind}`}
            names={{
              ...buyerPickers.contact,
              inputClass: 'inputCheckEmpty search_contact_name_lead_add search_company_name2',
            }}
            withinId={chosen}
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
          also={{ company: chosen ?? null }}
          source={source?.value}
          onAdded={added => {
            pickContact(added)
            takeSource(added)
          }}
        />
      )}
      {mayAddCompany && (
        <QuickAddDialog
          {...newCompany.dialog}
          spec={companyForm}
          also={{ contacts: contacts ? [contacts.id] : [] }}
          source={source?.value}
          onAdded={added => {
            pickCompany(added, added)
            takeSource(added)
          }}
        />
      )}
    </Panel>
  )
})
