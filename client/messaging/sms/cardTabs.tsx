import { IconMessage } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { lazy } from 'client/platform/lazy'
import type { CardTab, OpenCard } from 'client/record/card/cardSpec'
import { SkeletonRows } from 'client/ui/SkeletonRows'

const SmsForm = lazy(() => import('./SmsForm'), 'SmsForm')
const SmsList = lazy(() => import('./SmsList'), 'SmsList')

/** Even root has them only with the switch of his own. */
const hasSms = () => currentUser()?.profile.smsActive

/** Writes an SMS to the numbers of the record. */
export const smsAction = ({ facts, record }: OpenCard): CardTab[] =>
  hasSms()
    ? [
        {
          paneId: 'tab-7',
          text: 'sms.smsService',
          icon: IconMessage,
          draw: () => <SmsForm kind={facts.kind} id={record._id} waiting={<SkeletonRows count={4} />} />,
        },
      ]
    : []

/** What was sent there. */
export const smsTab = ({ facts, record, messageCounts }: OpenCard): CardTab[] =>
  hasSms()
    ? [
        {
          // Projects have their incomes under that name.
          paneId: facts.kind === 'project' ? 'sms' : 'tab-14',
          text: 'sms.smsService',
          count: messageCounts.sms,
          draw: () => <SmsList kind={facts.kind} id={record._id} waiting={<SkeletonRows count={4} />} />,
        },
      ]
    : []
