/*
 * Describes the card of a project to the frame that the record cards share. `useRecord` gathers
 * the project, its contact and company and two counts from the subscriptions, and the functions
 * below it draw the title, status, head, panels, actions and tabs from that result. They keep no
 * state here, so what a panel shows of the project comes in through `record`.
 */
import { historyTab } from 'client/activity/cardTabs'
import { noteAction, notesTab } from 'client/activity/notes/cardTabs'
import { useNewestNotes } from 'client/activity/notes/noteSources'
import { BuyersPanels, type OpenedBuyers } from 'client/deals/BuyersPanels'
import { messageActions, messageTabs } from 'client/messaging/cardTabs'
import { useSubscription } from 'client/platform/connection'
import type { CardSpec, Opened } from 'client/record/card/cardSpec'
import { filesTab } from 'client/record/card/cardTabs'
import { FollowersPanel } from 'client/record/card/FollowersPanel'
import { createdFields, personField } from 'client/record/card/infoFields'
import { OtherInfoPanel } from 'client/record/card/OtherInfoPanel'
import { FailurePanel } from 'client/staged/FailurePanel'
import { NameAndBudget } from 'client/staged/NameAndBudget'
import { PaymentPanel } from 'client/staged/payment/PaymentPanel'
import { StageBar } from 'client/staged/StageBar'
import { StatusActions } from 'client/staged/StatusActions'
import { taskAction, tasksTab } from 'client/tasks/cardTabs'
import type { DealCompany, DealContact } from 'model/deals/dealCard'
import type { OpenProject } from 'model/projects/projectCard'
import { moneyTabs } from './moneyTabs'
import { ProjectNowPanel } from './ProjectNowPanel'
import { StartButton } from './StartButton'

interface OpenedProject extends Opened<OpenProject>, OpenedBuyers {}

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
  // A hook: its subscriptions have to be made in the same order at each drawing, which the fixed
  // array of `lists` keeps to. The card is ready once the project's own feed and both lists are.
  // Until a document has come, `[0]` gives undefined for the record, the contact or the company.
  // The counts are numbers of documents: three in `note_count_profile` make a `noteCount` of 3.
  useRecord(id) {
    useNewestNotes('project', id)
    const feed = useSubscription('thisProject', id)
    const lists = [useSubscription('thisLeadFailes'), useSubscription('planningPipelineAll')]
    return {
      ready: feed.ready && lists.every(({ ready }) => ready),
      record: feed.documents<OpenProject>('this_project')[0],
      contact: feed.documents<DealContact>('this_project_contact')[0],
      company: feed.documents<DealCompany>('this_project_company')[0],
      noteCount: feed.documents('note_count_profile').length,
      openTaskCount: feed.documents('task_count_profile').length,
    }
  },
  title: ({ record }) => <NameAndBudget kind="project" record={record} method="editProjectName" />,
  // `StartButton` draws nothing for a project that is not open or that the person may not edit, so
  // the status actions may stand here alone.
  status: ({ record }) => (
    <>
      <StartButton project={record} />
      <StatusActions kind="project" record={record} />
    </>
  ),
  head: ({ record }) => <StageBar kind="project" record={record} />,
  // The panels are drawn in this order. Most get just the project, but `OtherInfoPanel` and
  // `FollowersPanel` take the whole card, and `BuyersPanels` gets a contact and a company that may
  // both be undefined.
  panels: card => (
    <>
      <ProjectNowPanel project={card.record} />
      <FailurePanel kind="project" record={card.record} />
      <BuyersPanels kind="project" id={card.record._id} contact={card.contact} company={card.company} />
      <OtherInfoPanel
        card={card}
        method="editProjectProfileOther"
        fields={[
          { path: 'voen', id: 'voen_project', label: 'sms.company_voen' },
          personField('responsibleUserForProjectProfile'),
          ...createdFields(),
        ]}
        ids={{ tags: 'project_other_tags_edit', group: 'groupIdForProjectProfile', save: 'edit_profile_other_project' }}
      />
      <PaymentPanel kind="project" record={card.record} />
      <FollowersPanel card={card} />
    </>
  ),
  actions: card => [noteAction(card), ...taskAction(card), ...messageActions(card)],
  // The spread ones give lists, which may be empty: `moneyTabs` leaves out income or expenses that
  // the person may not see. How many tabs there are, and at which place one stands, therefore
  // differs between people.
  tabs: card => [
    notesTab(card),
    ...tasksTab(card),
    ...moneyTabs(card.record),
    ...messageTabs(card),
    filesTab(card),
    ...historyTab(card),
  ],
}
