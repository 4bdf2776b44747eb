import { companyForm } from 'client/companies/form'
import { contactForm } from 'client/contacts/form'
import { can, canEdit, canSee } from 'client/platform/rights'
import { LinkedRecordPanel } from 'client/record/card/LinkedRecordPanel'
import { buyerPickers } from 'client/record/fields/pickerKinds'
import type { DealCompany, DealContact } from 'model/deals/dealCard'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'

/** What the card of a deal or a project has read of those who buy. */
export interface OpenedBuyers {
  contact: DealContact | undefined
  company: DealCompany | undefined
}

interface BuyersPanelsProps extends OpenedBuyers {
  kind: StagedKind
  /** The record whose card it is. */
  id: string
}

const methods = {
  deal: { company: 'editLeadCompany', contact: 'editLeadContact' },
  project: { company: 'editProjectCompany', contact: 'editProjectContact' },
} as const

/** Whom a deal or a project is made with, on its card. */
export const BuyersPanels = ({ kind, id, contact, company }: BuyersPanelsProps) => {
  const { module } = recordKinds[kind]
  return (
    <>
      {can('companies', 'show') && canSee(module, 'company') && (
        <LinkedRecordPanel
          name="profile_company"
          id={id}
          linked={company && { id: company._id, name: company.companyname }}
          reach={company}
          canEdit={canEdit(module, 'company')}
          method={methods[kind].company}
          texts={{ title: 'contact.uygun_sirket', label: 'lead.sirket_ad', none: 'lead.bagli_sirket_yoxdur' }}
          pickerNames={buyerPickers.company}
          addForm={companyForm}
        />
      )}
      {can('contacts', 'show') && canSee(module, 'contacts') && (
        <LinkedRecordPanel
          name={kind === 'deal' ? 'lead_contact' : 'project_contact'}
          id={id}
          linked={contact && { id: contact._id, name: contact.contactname }}
          reach={contact}
          withinId={company?._id}
          canEdit={canEdit(module, 'contacts')}
          method={methods[kind].contact}
          texts={{ title: 'lead.uygun_elaqe', label: 'lead.elaqe_ad', none: 'lead.bagli_elaqe_yoxdur' }}
          pickerNames={buyerPickers.contact}
          addForm={contactForm}
        />
      )}
    </>
  )
}
