import { publication } from 'model/platform/contract'
import { FigureQuery, StatisticsResult } from 'model/statistics/statistics'

const figures = publication([FigureQuery], { statistics: StatisticsResult })

/** What the company's dashboard shows besides its statistics. */
export const companyFigures = {
  allCurrOpenLeads: figures,
  leadsWithoutTask: figures,
  /** Open deals by the month in which they should be won. */
  dashboard_perspectiveSales: figures,
  debt: figures,
  note_statistics: figures,
}
