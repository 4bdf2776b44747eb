import { contactForm } from 'client/contacts/form'
import { useSubscription } from 'client/platform/connection'
import { can, canSee } from 'client/platform/rights'
import { ContactDataPanel } from 'client/record/card/ContactDataPanel'
import { FollowersPanel } from 'client/record/card/FollowersPanel'
import { categoryField, personField, sourceField, textField } from 'client/record/card/infoFields'
import { LinkedContactsPanel } from 'client/record/card/LinkedContactsPanel'
import { OtherInfoPanel } from 'client/record/card/OtherInfoPanel'
import type { CardSpec, Opened } from 'client/record/card/openCard'
import { DealsPanel, ProjectsPanel } from 'client/record/card/StagedPanel'
import { dealsTab, filesTab } from 'client/record/card/tabs'
import { notesTab } from 'client/tasks/notes/NotesTab'
import type { DealLine, LinkedContact, OpenCompany, ProjectLine } from 'model/cardMethods'

interface OpenedCompany extends Opened<OpenCompany> {
  contacts: LinkedContact[]
}

/** The card of a client company. */
export const companyCard: CardSpec<OpenedCompany> = {
  facts: {
    kind: 'company',
    methods: {
      rename: 'editCompanyName',
      remove: 'removeCompany',
      follow: 'followThisCompany',
      unfollow: 'unFollowThisCompany',
      reach: 'editCompanyContact',
      info: 'editCompanyProfileOther',
      countDeals: 'getCompanyLeadCount',
    },
    publications: {
      definitions: 'companySettings',
      categories: 'thisCompaniesUserCategory',
      deals: 'connectedLeadsCompany',
    },
    texts: {
      emptyName: 'company.ad_bos_ola_bilmez',
      deleteTitle: 'company.company_delete_title',
      deleteQuestion: 'company.company_delete',
      deleted: 'company.company_delete_alert',
      noFollowers: 'company.hec_kes_abune_olmayib',
    },
    ids: {
      deleteDialog: 'myModalDeleteCompany',
      confirmDelete: 'delete_company',
      saveReach: 'button_contact',
      group: 'groupId',
    },
  },
  useRecord(id) {
    const feed = useSubscription('thisCompany', id)
    return {
      ready: feed.ready,
      record: feed.documents<OpenCompany>('this_company')[0],
      contacts: feed.documents<LinkedContact>('this_company_contacts'),
      deals: feed.documents<DealLine>('this_company_leads'),
      projects: feed.documents<ProjectLine>('this_project_company'),
      noteCount: feed.documents('note_count_profile').length,
    }
  },
  customers: ({ record, name }) => ({ company: { id: record._id, name } }),
  panels: card => (
    <>
      {can('contacts', 'show') && canSee('companies', 'contacts') && (
        <LinkedContactsPanel companyId={card.record._id} contacts={card.contacts} addForm={contactForm} />
      )}
      <ContactDataPanel card={card} />
      <OtherInfoPanel card={card} fields={infoFields} />
      <DealsPanel card={card} />
      <ProjectsPanel card={card} />
      <FollowersPanel card={card} />
    </>
  ),
  tabs: card => [notesTab(card), ...dealsTab(card), ...filesTab(card)],
}

const infoFields = [
  textField('voen', 'sms.company_voen', 'voen'),
  personField,
  categoryField('companyCategory'),
  sourceField('contactSourceCompanyProfile'),
]
