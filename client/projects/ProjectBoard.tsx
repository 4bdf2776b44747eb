import { now } from 'client/platform/clock'
import { t } from 'client/platform/texts'
import type { OtherViewProps } from 'client/record/list/listSpec'
import { BoardPage, type BoardSpec } from 'client/staged/board/BoardPage'
import { observer } from 'mobx-react-lite'
import { displaySimpleDate } from 'model/platform/dates'
import type { ProjectCard } from 'model/projects/projectList'
import { daysBetween } from 'model/staged/staged'
import { useState } from 'react'
import styles from './ProjectBoard.module.css'
import { StartDialog } from './StartDialog'

/** Says for how long it is planned, and how late it is. */
const Period = observer(function Period({ card: { started, startDate, endDate } }: { card: ProjectCard }) {
  const late = endDate ? daysBetween(endDate, now()) : 0
  // It may be planned for days to come.
  const days = started && startDate ? daysBetween(startDate, now()) : -1
  return (
    <p className={`p_lead ${styles.period}`}>
      {started ? endDate && `${displaySimpleDate(startDate)} – ${displaySimpleDate(endDate)}` : t('project.notStarted')}
      {days >= 0 && endDate && ' · '}
      {days >= 0 && <span title={t('startToNow')}>{t('day', { count: days })}</span>}
      {started && late > 0 && <b>{` · ${t('dayForLateProject')}: ${t('day', { count: late })}`}</b>}
    </p>
  )
})

export const projectBoard: BoardSpec<ProjectCard> = {
  kind: 'project',
  title: 'projectsAll',
  counted: 'board.projects',
  feed: 'kanbanProject',
  methods: {
    move: 'changeProjectLine',
    order: 'changePlanningLinesIndex',
    choosePipeline: 'changeSavedPlanningPipeUserTable',
  },
  Details: Period,
  hasDebts: true,
}

interface Waiting {
  card: ProjectCard
  move: [stage: string, order: string[]]
  /** The card may go to where the data say it stands. */
  settle(isToBeMoved: boolean): void
}

/** The board of projects. One that was not started yet starts before it goes on. */
export const ProjectBoard = observer(function ProjectBoard(props: OtherViewProps) {
  // The question keeps its card while it closes.
  const [waiting, setWaiting] = useState<Waiting>()
  const [asked, setAsked] = useState<Waiting>()
  return (
    <>
      <BoardPage
        spec={projectBoard}
        {...props}
        beforeMove={(card, to, order) => {
          if (card.started || to === card.line) return Promise.resolve(true)
          return new Promise(settle => {
            const next: Waiting = { card, move: [to, order], settle }
            setWaiting(next)
            setAsked(next)
          })
        }}
      />
      <StartDialog
        project={waiting?.card}
        move={waiting?.move}
        opened={!!asked}
        onClose={() => {
          // An answer that comes late closes its own question, not that of another card.
          setAsked(now => (now === waiting ? undefined : now))
          // It has been moved with the start, or stays where it was.
          waiting?.settle(false)
        }}
      />
    </>
  )
})
