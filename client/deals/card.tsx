import { historyTab } from 'client/activity/cardTabs'
import { noteAction, notesTab } from 'client/activity/notes/cardTabs'
import { useNewestNotes } from 'client/activity/notes/noteSources'
import { messageActions, messageTabs } from 'client/messaging/cardTabs'
import { useSubscription } from 'client/platform/connection'
import { lazy } from 'client/platform/lazy'
import { can } from 'client/platform/rights'
import type { CardSpec, CardTab, OpenCard, Opened } from 'client/record/card/cardSpec'
import { filesTab } from 'client/record/card/cardTabs'
import { FollowersPanel } from 'client/record/card/FollowersPanel'
import { createdFields, personField, sourceField } from 'client/record/card/infoFields'
import { OtherInfoPanel } from 'client/record/card/OtherInfoPanel'
import type { Field } from 'client/record/fields/field'
import { FailurePanel } from 'client/staged/FailurePanel'
import { NameAndBudget } from 'client/staged/NameAndBudget'
import { PaymentPanel } from 'client/staged/payment/PaymentPanel'
import { StageBar } from 'client/staged/StageBar'
import { StatusActions } from 'client/staged/StatusActions'
import { taskAction, tasksTab } from 'client/tasks/cardTabs'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import type { DealCompany, DealContact, OpenDeal } from 'model/deals/dealCard'
import { BuyersPanels, type OpenedBuyers } from './BuyersPanels'
import { DealNowPanel } from './DealNowPanel'
import { DealRemains } from './DealRemains'

interface OpenedDeal extends Opened<OpenDeal>, OpenedBuyers {}

/** The card of a deal. */
export const dealCard: CardSpec<OpenedDeal> = {
  facts: {
    kind: 'deal',
    methods: { remove: 'removeLead', follow: 'followThisLead', unfollow: 'unFollowThisLead' },
    texts: {
      deleteTitle: 'lead.lead_delete_title',
      deleteQuestion: 'lead.lead_delete',
      deleted: 'lead.lead_remove',
      noFollowers: 'lead.hec_kes_abune_olmayib',
    },
    ids: { deleteDialog: 'myModalDeleteContact', confirmDelete: 'delete_contact_contact' },
    Remains: DealRemains,
  },
  useRecord(id) {
    useNewestNotes('deal', id)
    const feed = useSubscription('thisLead', id)
    const lists = [
      useSubscription('thisContactSources'),
      useSubscription('thisLeadFailes'),
      useSubscription('pipelineAll'),
    ]
    return {
      ready: feed.ready && lists.every(({ ready }) => ready),
      record: feed.documents<OpenDeal>('this_lead')[0],
      contact: feed.documents<DealContact>('this_lead_contact')[0],
      company: feed.documents<DealCompany>('this_lead_company')[0],
      noteCount: feed.documents('note_count_profile').length,
      openTaskCount: feed.documents('task_count_profile').length,
    }
  },
  title: ({ record }) => <NameAndBudget kind="deal" record={record} method="editLeadName" />,
  status: ({ record }) => <StatusActions kind="deal" record={record} />,
  head: ({ record }) => <StageBar kind="deal" record={record} />,
  panels: card => (
    <>
      <DealNowPanel deal={card.record} />
      <FailurePanel kind="deal" record={card.record} />
      <BuyersPanels kind="deal" id={card.record._id} contact={card.contact} company={card.company} />
      <OtherInfoPanel
        card={card}
        method="editLeadProfileOther"
        fields={infoFields()}
        ids={{ tags: 'lead_other_tags_edit', group: 'groupIdForLeadProfile', save: 'edit_profile_other_lead' }}
      />
      <PaymentPanel kind="deal" record={card.record} />
      <FollowersPanel card={card} />
    </>
  ),
  actions: card => [noteAction(card), ...taskAction(card), ...messageActions(card)],
  tabs: card => [
    notesTab(card),
    ...tasksTab(card),
    ...offersTab(card),
    ...messageTabs(card),
    filesTab(card),
    ...historyTab(card),
  ],
}

const OffersTab = lazy(() => import('./offers/OffersTab'), 'OffersTab')

const offersTab = ({ record, contact, company }: OpenCard<OpenedDeal>): CardTab[] =>
  can('offers', 'show')
    ? [
        {
          paneId: 'tab-13',
          text: 'offers',
          count: record.offerCount,
          draw: () => (
            <OffersTab
              waiting={<SkeletonRows />}
              deal={record}
              receiver={{ contact: contact?.contactname, company: company?.companyname, voen: record.voen }}
            />
          ),
        },
      ]
    : []

const infoFields = (): Field[] => [
  { path: 'voen', id: 'voen_lead', label: 'sms.company_voen' },
  sourceField('contactSourceForLeadAdd'),
  personField('responsibleUserForLeadProfile'),
  ...createdFields(),
]
