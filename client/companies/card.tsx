/*
 * Describes a company's card as data and small functions for the shared record page. useRecord
 * subscribes to the company and gathers the record, its contacts, deals, projects and counts into
 * one object; title, customers, panels, actions and tabs then build their parts from that card.
 * Rights decide whether the linked contacts appear.
 */
import { historyTab } from 'client/activity/cardTabs'
import { noteAction, notesTab } from 'client/activity/notes/cardTabs'
import { useNewestNotes } from 'client/activity/notes/noteSources'
import { contactForm } from 'client/contacts/form'
import { CustomerRemains } from 'client/deals/CustomerRemains'
import { messageActions, messageTabs } from 'client/messaging/cardTabs'
import { useSubscription } from 'client/platform/connection'
import { can, canSee } from 'client/platform/rights'
import { CardName } from 'client/record/card/CardHeader'
import { ContactDataPanel } from 'client/record/card/ContactDataPanel'
import type { CardSpec, OpenedCustomer } from 'client/record/card/cardSpec'
import { filesTab } from 'client/record/card/cardTabs'
import { useCustomerLists } from 'client/record/card/customerLists'
import { FollowersPanel } from 'client/record/card/FollowersPanel'
import { categoryField, personField, sourceField } from 'client/record/card/infoFields'
import { LinkedContactsPanel } from 'client/record/card/LinkedContactsPanel'
import { OtherInfoPanel } from 'client/record/card/OtherInfoPanel'
import { dealsTab } from 'client/staged/customers/cardTabs'
import { DealsPanel, ProjectsPanel } from 'client/staged/customers/StagedPanel'
import { taskAction, tasksTab } from 'client/tasks/cardTabs'
import type { LinkedContact, OpenCompany } from 'model/companies/companyCard'
import type { DealLine } from 'model/deals/dealMethods'
import type { ProjectLine } from 'model/projects/projectMethods'
import { taxNumber } from './form'

/**
 * The shared customer card plus what a company alone has: many contacts, where a contact's card
 * has one company.
 */
interface OpenedCompany extends OpenedCustomer<OpenCompany> {
  contacts: LinkedContact[]
}

/** The card of a client company. */
export const companyCard: CardSpec<OpenedCompany> = {
  facts: {
    kind: 'company',
    methods: {
      remove: 'removeCompany',
      follow: 'followThisCompany',
      unfollow: 'unFollowThisCompany',
    },
    texts: {
      deleteTitle: 'company.company_delete_title',
      deleteQuestion: 'company.company_delete',
      deleted: 'company.company_delete_alert',
      noFollowers: 'company.hec_kes_abune_olmayib',
    },
    ids: { deleteDialog: 'myModalDeleteCompany', confirmDelete: 'delete_company' },
    Remains: CustomerRemains,
  },
  // These are React hooks, so they must run unconditionally and in this order on each render. The
  // card is ready when both the company feed and the customer lists are; until the company's
  // document arrives, record is undefined. Both counts are numbers of documents in the feed: three
  // documents in note_count_profile give a noteCount of 3.
  useRecord(id) {
    useNewestNotes('company', id)
    const feed = useSubscription('thisCompany', id)
    const lists = useCustomerLists('thisCompaniesUserCategory')
    return {
      ready: feed.ready && lists.ready,
      record: feed.documents<OpenCompany>('this_company')[0],
      contacts: feed.documents<LinkedContact>('this_company_contacts'),
      deals: feed.documents<DealLine>('this_company_leads'),
      projects: feed.documents<ProjectLine>('this_project_company'),
      noteCount: feed.documents('note_count_profile').length,
      openTaskCount: feed.documents('task_count_profile').length,
    }
  },
  title: card => <CardName card={card} kind="company" method="editCompanyName" emptyName="company.ad_bos_ola_bilmez" />,
  // The tax number is the company's own here; a contact's card takes it from the linked company.
  customers: ({ record, name }) => ({ company: { id: record._id, name }, voen: record.voen }),
  // The contacts panel needs two rights at once: to show contacts at all, and to see the contacts
  // field of companies. With one of them missing the panel is left out and the others stay.
  panels: card => (
    <>
      {can('contacts', 'show') && canSee('companies', 'contacts') && (
        <LinkedContactsPanel companyId={card.record._id} contacts={card.contacts} addForm={contactForm} />
      )}
      <ContactDataPanel card={card} method="editCompanyContact" saveId="button_contact" />
      <OtherInfoPanel
        card={card}
        method="editCompanyProfileOther"
        fields={infoFields}
        ids={{ tags: 'tagsEditContactOther', group: 'groupId', save: 'company_form_edit_other' }}
      />
      <DealsPanel card={card} />
      <ProjectsPanel card={card} />
      <FollowersPanel card={card} />
    </>
  ),
  // noteAction gives a single action, the other two give lists; an empty list simply adds nothing.
  actions: card => [noteAction(card), ...taskAction(card), ...messageActions(card)],
  tabs: card => [
    notesTab(card),
    ...tasksTab(card),
    ...dealsTab({ card, list: 'connectedLeadsCompany', count: 'getCompanyLeadCount' }),
    ...messageTabs(card),
    filesTab(card),
    ...historyTab(card),
  ],
}

/**
 * Declared after the card that uses it. That works because panels reads it when called, after the
 * module has loaded; read directly in the object above, it would throw.
 */
const infoFields = [
  taxNumber,
  personField(),
  categoryField('companyCategory'),
  sourceField('contactSourceCompanyProfile'),
]
