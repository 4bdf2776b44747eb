/*
 * Draws three parts, for all tasks, completed ones and overdue ones, each split by type of task.
 * Tasks only goes through the states; TasksIn asks for the figures of one state and turns every
 * group of the answer into a share with its icon, colour and name.
 */
import { numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { Answered, isBusy } from 'client/record/figures/Answered'
import { FigureShares } from 'client/record/figures/FigureShares'
import { shareText } from 'client/record/figures/shares'
import { useFigures } from 'client/record/figures/useFigures'
import { pathOf } from 'client/statistics/statisticsSpec'
import { taskStatistics } from 'client/statistics/TaskStatistics'
import { taskIcons, taskTypeName } from 'client/tasks/taskTypes'
import { observer } from 'mobx-react-lite'
import type { TaskType } from 'model/platform/codes'
import { Part, type PartOfPage, statisticsOf } from './Part'
import styles from './tasks.module.css'

/**
 * The status goes into the query and also picks the tab behind the link, so it must be known to
 * both.
 */
const states = [
  { status: 'all', title: 'dashboard.elave_olunmus_tapsiriqlar' },
  { status: 'completed', title: 'dashboard.bitirilmis_tapsiriqlar' },
  { status: 'overdue', title: 'dashboard.delayed_tasks' },
] as const

/** Each type has its colour wherever it stands. */
const colours: Record<TaskType, number> = { topic: 24, call: 3, meet: 4, email: 2, urgent: 7, lunch: 15, other: 13 }

/** What people had to do, have done and are late with. */
export const Tasks = observer(function Tasks({ filter }: PartOfPage) {
  return states.map(state => <TasksIn key={state.status} filter={filter} {...state} />)
})

const TasksIn = observer(function TasksIn(props: PartOfPage & (typeof states)[number]) {
  const { filter, status, title } = props
  // Grouping by types is what makes the ids of the groups task types, which the shares below
  // depend on. The const keeps the status and the grouping as literals instead of plain strings.
  const query = { dateInterval: filter.period, user: filter.user, status, groupOption: 'by_types' } as const
  const found = useFigures('task_statistics', query)
  // The detail is blank until an answer has come; a total of 0 is still written, since the check
  // is on the answer and not on its count.
  return (
    <Part
      title={t(title)}
      detail={found.answer && numberText(found.answer.count)}
      to={statisticsOf('task', 'tasks', filter, { path: pathOf(taskStatistics, status) })}
      width="third"
      isBusy={isBusy(found)}
    >
      <Answered found={found} isNeeded>
        {answer => (
          <FigureShares
            of={answer.count}
            shares={answer.groups.map(({ id, count }) => {
              // The cast checks nothing at run time. A new type of task needs an entry in
              // taskIcons and in colours, or its share has no icon component to draw.
              const type = id as TaskType
              const Icon = taskIcons[type]
              // For a group 'call' with 3 of 12 tasks, the colour is the series colour numbered 3,
              // from the table above and not from the count, and the text beside it is made from 3
              // and 12.
              return {
                id: type,
                count,
                colour: `var(--color-series-${colours[type]})`,
                name: (
                  <span className={styles.type}>
                    <Icon aria-hidden /> {taskTypeName(type)}
                  </span>
                ),
                about: shareText(count, answer.count),
              }
            })}
          />
        )}
      </Answered>
    </Part>
  )
})
