import { IconListCheck } from '@tabler/icons-react'
import { lazy } from 'client/platform/lazy'
import { can } from 'client/platform/rights'
import type { CardTab, OpenCard } from 'client/record/card/cardSpec'
import { SkeletonRows } from 'client/ui/SkeletonRows'

// Most people open a card for something else.
const TaskAdd = lazy(() => import('./TaskAdd'), 'TaskAdd')
const TaskList = lazy(() => import('./TaskList'), 'TaskList')

/** Writes a task for the record; none for who may not add tasks. */
export const taskAction = ({ facts, record }: OpenCard): CardTab[] =>
  can('tasks', 'add')
    ? [
        {
          paneId: 'tab-5',
          tabId: 'taskAddTab',
          text: 'contact.tapsirig_elave',
          icon: IconListCheck,
          draw: () => <TaskAdd kind={facts.kind} id={record._id} />,
        },
      ]
    : []

/** The tasks of the record, for who may see tasks at all. */
export const tasksTab = ({ facts, record, openTaskCount }: OpenCard): CardTab[] =>
  can('tasks', 'show')
    ? [
        {
          paneId: 'tab-9',
          tabId: 'tab-9-task',
          text: 'profile.task',
          count: openTaskCount,
          draw: () => <TaskList kind={facts.kind} id={record._id} waiting={<SkeletonRows />} />,
        },
      ]
    : []
