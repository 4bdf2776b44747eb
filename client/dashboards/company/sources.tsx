/*
 * Draws three rings, showing by source where deals, contacts and companies came from. Sources
 * checks the rights for each kind and puts either SourcesOf, which asks for the figures and draws
 * them, or an empty place of the same width.
 */
import { can, canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { Answered, isBusy } from 'client/record/figures/Answered'
import { FigureRing } from 'client/record/figures/FigureRing'
import { useFigures } from 'client/record/figures/useFigures'
import { sourceStatistics } from 'client/statistics/SourceStatistics'
import { pathOf } from 'client/statistics/statisticsSpec'
import { observer } from 'mobx-react-lite'
import { Hidden, Part, type PartOfPage, statisticsOf } from './Part'

/**
 * The object is what the statistics are asked for, and it also picks the tab that the link opens;
 * the module is the name that rights go by. The two differ even for the same records, as with
 * 'leads' and 'deals', so they cannot be swapped.
 */
const kinds = [
  { object: 'leads', module: 'deals', title: 'dashboard.contact_sources_of_leads' },
  { object: 'contact', module: 'contacts', title: 'dashboard.contact_sources_of_contacts' },
  { object: 'company', module: 'companies', title: 'dashboard.contact_sources_of_companies' },
] as const

/** Where deals and customers have come from. */
export const Sources = observer(function Sources({ filter }: PartOfPage) {
  // Both rights are needed: to see the records at all and to see their source. Otherwise Hidden
  // fills the third, so the other rings keep their places.
  return kinds.map(kind =>
    can(kind.module, 'show') && canSee(kind.module, 'contactSource') ? (
      <SourcesOf key={kind.object} filter={filter} kind={kind} />
    ) : (
      <Hidden key={kind.object} width="third" />
    ),
  )
})

/**
 * The feed is asked for in here and not in Sources, so nothing is fetched for a kind that the
 * person may not see.
 */
const SourcesOf = observer(function SourcesOf({ filter, kind }: PartOfPage & { kind: (typeof kinds)[number] }) {
  const { object, title } = kind
  const found = useFigures('source_statistics', { dateInterval: filter.period, user: filter.user, object })
  return (
    <Part
      title={t(title)}
      to={statisticsOf('source', 'sources', filter, { path: pathOf(sourceStatistics, object), main: 'false' })}
      width="third"
      isBusy={isBusy(found)}
    >
      <Answered found={found}>{answer => <FigureRing answer={answer} label={t(title)} size="small" />}</Answered>
    </Part>
  )
})
