import { historyTab } from 'client/activity/cardTabs'
import { noteAction, notesTab } from 'client/activity/notes/cardTabs'
import { companyForm } from 'client/companies/form'
import { contactForm } from 'client/contacts/form'
import { useSubscription } from 'client/platform/connection'
import { can, canEdit } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { CardSpec, Opened } from 'client/record/card/cardSpec'
import { FollowersPanel } from 'client/record/card/FollowersPanel'
import { personField, textField } from 'client/record/card/infoFields'
import { LinkedRecordPanel } from 'client/record/card/LinkedRecordPanel'
import { OtherInfoPanel } from 'client/record/card/OtherInfoPanel'
import { filesTab } from 'client/record/card/tabs'
import { PaymentPanel } from 'client/record/payment/PaymentPanel'
import { FailurePanel } from 'client/record/staged/FailurePanel'
import { isOpen } from 'client/record/staged/facts'
import { NameAndBudget } from 'client/record/staged/NameAndBudget'
import { StageBar } from 'client/record/staged/StageBar'
import { StatusActions } from 'client/record/staged/StatusActions'
import { taskAction, tasksTab } from 'client/tasks/cardTabs'
import type { DealCompany, DealContact } from 'model/deals/dealCard'
import type { OpenProject } from 'model/projects/projectCard'
import { moneyTabs } from './MoneyTab'
import { ProjectNowPanel } from './ProjectNowPanel'
import { StartButton } from './StartButton'

interface OpenedProject extends Opened<OpenProject> {
  contact: DealContact | undefined
  company: DealCompany | undefined
}

/** The card of a project. */
export const projectCard: CardSpec<OpenedProject> = {
  facts: {
    kind: 'project',
    methods: { remove: 'removeProject', follow: 'followThisProject', unfollow: 'unFollowThisProject' },
    texts: {
      deleteTitle: 'project.remove',
      deleteQuestion: 'project.removeQuestion',
      deleted: 'project.removed',
      noFollowers: 'project_hec_kes_abune_olmayib',
    },
    ids: { deleteDialog: 'myModalDeleteContact', confirmDelete: 'delete_contact_contact' },
  },
  useRecord(id) {
    const feed = useSubscription('thisProject', id)
    const lists = [useSubscription('thisLeadFailes'), useSubscription('planningPipelineAll')]
    return {
      ready: feed.ready && lists.every(({ ready }) => ready),
      record: feed.documents<OpenProject>('this_project')[0],
      contact: feed.documents<DealContact>('this_project_contact')[0],
      company: feed.documents<DealCompany>('this_project_company')[0],
      noteCount: feed.documents('note_count_profile').length,
      taskCount: feed.documents('task_count_profile').length,
    }
  },
  title: ({ record }) => (
    <NameAndBudget kind="project" record={record} method="editProjectName" locked={whyLocked(record)} />
  ),
  status: ({ record }) => (
    <>
      <StartButton project={record} />
      <StatusActions kind="project" record={record} />
    </>
  ),
  head: ({ record }) => <StageBar kind="project" record={record} />,
  panels: card => (
    <>
      <ProjectNowPanel project={card.record} />
      <FailurePanel kind="project" record={card.record} />
      {can('companies', 'show') && (
        <LinkedRecordPanel
          name="profile_company"
          id={card.record._id}
          linked={card.company && { id: card.company._id, name: card.company.companyname }}
          reach={card.company}
          canEdit={canEdit('projects', 'company')}
          method="editProjectCompany"
          texts={{ title: 'contact.uygun_sirket', label: 'lead.sirket_ad', none: 'lead.bagli_sirket_yoxdur' }}
          addForm={companyForm}
        />
      )}
      {can('contacts', 'show') && (
        <LinkedRecordPanel
          name="project_contact"
          id={card.record._id}
          linked={card.contact && { id: card.contact._id, name: card.contact.contactname }}
          reach={card.contact}
          withinId={card.company?._id}
          canEdit={canEdit('projects', 'contacts')}
          method="editProjectContact"
          texts={{ title: 'lead.uygun_elaqe', label: 'lead.elaqe_ad', none: 'lead.bagli_elaqe_yoxdur' }}
          addForm={contactForm}
        />
      )}
      <OtherInfoPanel
        card={card}
        method="editProjectProfileOther"
        fields={[textField('voen', 'sms.company_voen', 'voen_project'), personField]}
        ids={{ tags: 'project_other_tags_edit', group: 'groupIdForProjectProfile', save: 'edit_profile_other_project' }}
      />
      <PaymentPanel kind="project" record={card.record} />
      <FollowersPanel card={card} />
    </>
  ),
  actions: card => [noteAction(card), ...taskAction(card)],
  tabs: card => [notesTab(card), ...tasksTab(card), ...moneyTabs(card.record), filesTab(card), ...historyTab(card)],
}

/** What is closed stays as it was, and the offer of its deal says what a project is worth. */
const whyLocked = (project: OpenProject) => {
  if (!isOpen(project)) return t('budgetIsLocked')
  return project.hasOffer ? t('currency_and_budget_only_edited_offer') : undefined
}
