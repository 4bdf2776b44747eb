import { can, canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { FigureRing } from 'client/record/figures/FigureRing'
import { useFigures } from 'client/record/figures/useFigures'
import { observer } from 'mobx-react-lite'
import { Figures, Hidden, isBusy, Part, type PartOfPage, statisticsOf } from './Part'

/** In the statistics a kind is known by its place. */
const kinds = [
  { object: 'leads', module: 'deals', title: 'dashboard.contact_sources_of_leads', path: 2 },
  { object: 'contact', module: 'contacts', title: 'dashboard.contact_sources_of_contacts', path: 0 },
  { object: 'company', module: 'companies', title: 'dashboard.contact_sources_of_companies', path: 1 },
] as const

/** Where deals and customers have come from. */
export const Sources = observer(function Sources({ filter }: PartOfPage) {
  return kinds.map(kind =>
    can(kind.module, 'show') && canSee(kind.module, 'contactSource') ? (
      <SourcesOf key={kind.object} filter={filter} kind={kind} />
    ) : (
      <Hidden key={kind.object} width="third" />
    ),
  )
})

const SourcesOf = observer(function SourcesOf({ filter, kind }: PartOfPage & { kind: (typeof kinds)[number] }) {
  const { object, title, path } = kind
  const found = useFigures('source_statistics', { dateInterval: filter.period, user: filter.user, object })
  return (
    <Part
      title={t(title)}
      to={statisticsOf('source', 'sources', filter, { path, main: 'false' })}
      width="third"
      isBusy={isBusy(found)}
    >
      <Figures found={found}>{answer => <FigureRing answer={answer} label={t(title)} size="small" />}</Figures>
    </Part>
  )
})
