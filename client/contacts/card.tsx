/*
 * Describes a contact's card for the shared record page. useRecord subscribes to the contact and
 * gathers the record, its company, deals, projects and counts; the functions after it turn that
 * card into title, panels, actions and tabs. Rights decide whether the company and the contact
 * data are shown, and whether the company can be changed.
 */
import { historyTab } from 'client/activity/cardTabs'
import { noteAction, notesTab } from 'client/activity/notes/cardTabs'
import { useNewestNotes } from 'client/activity/notes/noteSources'
import { companyForm } from 'client/companies/form'
import { CustomerRemains } from 'client/deals/CustomerRemains'
import { messageActions, messageTabs } from 'client/messaging/cardTabs'
import { useSubscription } from 'client/platform/connection'
import { can, canEdit, canSee } from 'client/platform/rights'
import { CardName } from 'client/record/card/CardHeader'
import { ContactDataPanel } from 'client/record/card/ContactDataPanel'
import type { CardSpec, OpenedCustomer } from 'client/record/card/cardSpec'
import { filesTab } from 'client/record/card/cardTabs'
import { useCustomerLists } from 'client/record/card/customerLists'
import { FollowersPanel } from 'client/record/card/FollowersPanel'
import { categoryField, personField, sourceField } from 'client/record/card/infoFields'
import { LinkedRecordPanel } from 'client/record/card/LinkedRecordPanel'
import { OtherInfoPanel } from 'client/record/card/OtherInfoPanel'
import { dealsTab } from 'client/staged/customers/cardTabs'
import { DealsPanel, ProjectsPanel } from 'client/staged/customers/StagedPanel'
import { taskAction, tasksTab } from 'client/tasks/cardTabs'
import type { LinkedCompany, OpenContact } from 'model/contacts/contactCard'
import type { DealLine } from 'model/deals/dealMethods'
import type { ProjectLine } from 'model/projects/projectMethods'
import { birthday, gender, post } from './fields'

interface OpenedContact extends OpenedCustomer<OpenContact> {
  /**
   * The key is required but may hold undefined, so each reader has to allow for a contact without
   * a company.
   */
  company: LinkedCompany | undefined
}

/** The card of a contact. */
export const contactCard: CardSpec<OpenedContact> = {
  facts: {
    kind: 'contact',
    methods: {
      remove: 'removeContact',
      follow: 'followThisContact',
      unfollow: 'unFollowThisContact',
    },
    texts: {
      deleteTitle: 'contact.contact_delete_title',
      deleteQuestion: 'contact.contact_delete',
      deleted: 'contact.contact_delete_alert',
      noFollowers: 'contact.hec_kes_abune_olmayib',
    },
    ids: { deleteDialog: 'myModalDeleteContact', confirmDelete: 'delete_contact_contact' },
    Remains: CustomerRemains,
  },
  // Hooks again: no condition or early return may come between them. Each of the two subscriptions
  // has its own readiness, and the card waits for both, so the panels do not start with half of
  // their data.
  useRecord(id) {
    useNewestNotes('contact', id)
    const feed = useSubscription('thisContact', id)
    const lists = useCustomerLists('thisContactUserCategory')
    // The first document stands for the single record and for the single company. An empty
    // collection gives undefined, which for the company is a normal state even when ready is true.
    return {
      ready: feed.ready && lists.ready,
      record: feed.documents<OpenContact>('this_contact')[0],
      company: feed.documents<LinkedCompany>('this_contact_company')[0],
      deals: feed.documents<DealLine>('this_contact_leads'),
      projects: feed.documents<ProjectLine>('this_project_contact'),
      noteCount: feed.documents('note_count_profile').length,
      openTaskCount: feed.documents('task_count_profile').length,
    }
  },
  title: card => (
    <CardName card={card} kind="contact" method="editContactName" emptyName="contact.ad_soyad_hissesi_bos_ola_bilmez" />
  ),
  // Without a company both company and voen are undefined, and the contact stands alone. With one,
  // its companyname becomes the plain name, the same shape of id and name as the contact has.
  customers: ({ record, name, company }) => ({
    contact: { id: record._id, name },
    company: company && { id: company._id, name: company.companyname },
    voen: company?.voen,
  }),
  // Seeing the company and changing it are separate rights: the first two conditions decide
  // whether the panel appears, canEdit whether it can be edited. The data panel appears as soon as
  // one of the reach fields may be seen; with emails alone visible it is there, with none of the
  // four it is left out.
  panels: card => (
    <>
      {can('companies', 'show') && canSee('contacts', 'company') && (
        <LinkedRecordPanel
          name="profile_company"
          id={card.record._id}
          linked={card.company && { id: card.company._id, name: card.company.companyname }}
          canEdit={canEdit('contacts', 'company')}
          method="editContactCompanyName"
          texts={{ title: 'contact.uygun_sirket', label: 'contact.sirketad', none: 'contact.noneCompany' }}
          addForm={companyForm}
        />
      )}
      {reachFields.some(field => canSee('contacts', field)) && (
        <ContactDataPanel card={card} method="editContactPhones" saveId="button_profile_contact" />
      )}
      <OtherInfoPanel
        card={card}
        method="editContactProfileOther"
        fields={infoFields}
        ids={{
          tags: 'tagsEditContactOther',
          group: 'groupIdForContactEditProfile',
          save: 'company_form_edit_other',
        }}
      />
      <DealsPanel card={card} />
      <ProjectsPanel card={card} />
      <FollowersPanel card={card} />
    </>
  ),
  actions: card => [noteAction(card), ...taskAction(card), ...messageActions(card)],
  // Single tabs stand as they are and the helpers that return lists are spread, so a helper with
  // nothing to offer leaves no gap. The names given to dealsTab are the contact's own list and
  // count.
  tabs: card => [
    notesTab(card),
    ...tasksTab(card),
    ...dealsTab({ card, list: 'connectedLeadsContact', count: 'getContactLeadCount' }),
    ...messageTabs(card),
    filesTab(card),
    ...historyTab(card),
  ],
}

/**
 * Field names as the rights know them. They decide whether the contact data panel is drawn at all,
 * so a field added to that panel belongs here too.
 */
const reachFields = ['phones', 'emails', 'social', 'web_site']

/**
 * Gender, birthday and post are the same objects as in the form for a new contact; a change to one
 * of them affects both.
 */
const infoFields = [
  personField(),
  categoryField('contactCategory'),
  sourceField('contactSourceContactProfile'),
  gender,
  birthday,
  post,
]
