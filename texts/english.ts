import actions from './en/actions.json'
import cateqory from './en/cateqory.json'
import company from './en/company.json'
import dashboard from './en/dashboard.json'
import hesabat from './en/hesabat.json'
import lead from './en/lead.json'
import rootTexts from './en/root.json'
import social from './en/social.json'
import sources from './en/sources.json'
import statistics from './en/statistics.json'
import table from './en/table.json'
import task from './en/task.json'

/** Every English text by namespace. A new file in `en/` needs its two lines here. */
export const english = {
  ...rootTexts,
  actions,
  cateqory,
  company,
  dashboard,
  hesabat,
  lead,
  social,
  sources,
  statistics,
  table,
  task,
}
