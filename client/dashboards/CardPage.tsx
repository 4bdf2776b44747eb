import { ActionIcon } from '@mantine/core'
import { IconArrowLeft } from '@tabler/icons-react'
import { Sums } from 'client/finance/Sums'
import { useWidth } from 'client/platform/device'
import { useEntryState } from 'client/platform/entryState'
import { numberText } from 'client/platform/numbers'
import { language, t } from 'client/platform/texts'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { fixedCards, isFixedCard } from 'model/dashboards/cards'
import { clockAt, momentOf, type Period, showDate } from 'model/platform/dates'
import type { Question } from 'model/record/figures'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { CardRecords, ListPlace } from './CardRecords'
import { faceOf } from './cards'
import styles from './Dashboard.module.css'
import { useCardFigures } from './useCardFigures'
import { type DashboardFilter, linkToCard } from './useDashboardFilter'

interface CardPageProps {
  id: string
  question: Question
  filter: DashboardFilter
  tools: ReactNode
}

/** What a card has counted, in place of all cards. */
export const CardPage = observer(function CardPage({ id, question, filter, tools }: CardPageProps) {
  const { address, query } = filter
  const { answer, error } = useCardFigures(id, query)
  const place = useEntryState(() => new ListPlace())
  const isPhone = useWidth() === 'narrow'
  const hasMonths = isFixedCard(id) && 'over' in fixedCards[id]
  const month = hasMonths ? /^(\d|1[01])$/.exec(address.get('month') ?? '')?.[0] : undefined
  const ofMonth = month && answer?.groups[0]
  const count = ofMonth ? ofMonth.counts[Number(month)] : answer?.count
  const amount = ofMonth ? ofMonth.amounts[Number(month)] : answer?.amount
  const period = month ? monthIn(question.period!, Number(month)) : question.period
  const { title, detail } = faceOf(id)!
  const name = [
    detail ? `${title} (${detail})` : title,
    ...(month ? [showDate(period!.start, 'MMMM', language.ofDates)] : []),
  ].join(', ')
  const sums = !!amount && <Sums sums={{ [answer!.query.currency!]: amount }} />
  return (
    <Page
      form="table"
      title={
        <>
          {!isPhone && (
            <ActionIcon
              component={Link}
              to={linkToCard(undefined, address)}
              className={styles.back}
              title={t('dashboard.toCards')}
              aria-label={t('dashboard.toCards')}
            >
              <IconArrowLeft size={18} stroke={1.75} />
            </ActionIcon>
          )}
          {name}
        </>
      }
      tab={name}
      total={count === undefined || error ? '' : numberText(count)}
      actions={!isPhone && sums}
      tools={tools}
    >
      {isPhone && sums}
      <CardRecords question={{ ...question, period } as Question} total={count} place={place} />
    </Page>
  )
})

function monthIn({ start }: Period, month: number): Period {
  const day = clockAt(start).month(month)
  return { start: momentOf(day.startOf('month')), end: momentOf(day.endOf('month')) }
}
