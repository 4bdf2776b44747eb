import { IconListCheck } from '@tabler/icons-react'
import { can } from 'client/platform/rights'
import type { CardTab, OpenCard } from 'client/record/card/cardSpec'
import styles from './cardTabs.module.css'
import { cardAdd } from './names'
import { TaskForm } from './TaskForm'
import { OpenEditor, TaskList } from './TaskList'

/** Writes a task for the record; none for who may not add tasks. */
export const taskAction = ({ facts, record }: OpenCard): CardTab[] =>
  can('tasks', 'add')
    ? [
        {
          pane: 'tab-5',
          text: 'contact.tapsirig_elave',
          icon: IconListCheck,
          draw: () => (
            <div className={styles.add}>
              <TaskForm
                owner={{ kind: facts.kind, id: record._id }}
                names={cardAdd}
                guard={isTyped => <OpenEditor isTyped={isTyped} />}
              />
            </div>
          ),
        },
      ]
    : []

/** The tasks of the record, for who may see tasks at all. */
export const tasksTab = ({ facts, record, taskCount }: OpenCard): CardTab[] =>
  can('tasks', 'show')
    ? [
        {
          pane: 'tab-9',
          text: 'profile.task',
          count: taskCount,
          draw: () => <TaskList kind={facts.kind} id={record._id} />,
        },
      ]
    : []
