import { numberText } from 'client/platform/numbers'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { FigureShares } from 'client/record/figures/FigureShares'
import { shareText } from 'client/record/figures/shares'
import { useFigures } from 'client/record/figures/useFigures'
import { taskIcons, taskTypeName } from 'client/tasks/taskTypes'
import { observer } from 'mobx-react-lite'
import type { TaskType } from 'model/platform/codes'
import { isBusy, Part, type PartOfPage, statisticsOf } from './Part'
import styles from './tasks.module.css'

const states = [
  { status: 'all', title: 'dashboard.elave_olunmus_tapsiriqlar' },
  { status: 'completed', title: 'dashboard.bitirilmis_tapsiriqlar' },
  { status: 'overdue', title: 'dashboard.delayed_tasks' },
] as const

/** Each type has its colour wherever it stands. */
const colours: Record<TaskType, number> = { topic: 24, call: 3, meet: 4, email: 2, urgent: 7, lunch: 15, other: 13 }

/** What people had to do, have done and are late with. */
export const Tasks = observer(function Tasks({ filter }: PartOfPage) {
  return states.map((state, path) => <TasksIn key={state.status} filter={filter} {...state} path={path} />)
})

const TasksIn = observer(function TasksIn(props: PartOfPage & (typeof states)[number] & { path: number }) {
  const { filter, status, title, path } = props
  const query = { dateInterval: filter.period, user: filter.user, status, groupOption: 'by_types' } as const
  const found = useFigures('task_statistics', query)
  const { answer, error } = found
  return (
    <Part
      title={t(title)}
      detail={answer && numberText(answer.count)}
      to={statisticsOf('task', 'tasks', filter, { path })}
      width="third"
      isBusy={isBusy(found)}
    >
      {error && reasonOf(error)}
      {answer && (
        <FigureShares
          of={answer.count}
          shares={answer.groups.map(({ id, count }) => {
            const type = id as TaskType
            const Icon = taskIcons[type]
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
    </Part>
  )
})
