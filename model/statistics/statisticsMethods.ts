import { publication } from 'model/platform/contract'
import { queryOf, StatisticsResult } from './statistics'

export const statisticsPublications = {
  lead_statistics: publication([queryOf('deals')], { statistics: StatisticsResult }),
}
