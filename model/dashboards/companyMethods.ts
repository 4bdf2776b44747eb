import { publication } from 'model/platform/contract'
import { FigureQuery, StatisticsResult } from 'model/statistics/statistics'

const statistics = StatisticsResult

/** What the company's dashboard shows besides its statistics. */
export const companyPublications = {
  allCurrOpenLeads: publication([FigureQuery], { statistics }),
  leadsWithoutTask: publication([FigureQuery], { statistics }),
  /** Open deals by the month in which they should be won. */
  dashboard_perspectiveSales: publication([FigureQuery], { statistics }),
  debt: publication([FigureQuery], { statistics }),
  note_statistics: publication([FigureQuery], { statistics }),
}
