/*
 * Declares what the statistics pages can subscribe to: the arguments differ by publication, the
 * answer has one shape throughout. Queries built by `queryOf` accept only the tabs and groups of
 * their figure, while those of `queryOfOne` name the kind of record in `object`.
 */
import { publication } from 'model/platform/contract'
import { CallQuery, EmailQuery, queryOf, queryOfOne, SmsQuery, StatisticsResult } from './statistics'

/**
 * The shorthand below makes this name the key under which the publications deliver their results,
 * so renaming it changes the contract.
 */
const statistics = StatisticsResult

export const statisticsPublications = {
  call_statistics: publication([CallQuery], { statistics }),
  category_statistics: publication([queryOfOne('contact', 'company', 'product')], { statistics }),
  email_statistics: publication([EmailQuery], { statistics }),
  expense_statistics: publication([queryOf('expenses')], { statistics }),
  income_statistics: publication([queryOf('incomes')], { statistics }),
  lead_statistics: publication([queryOf('deals')], { statistics }),
  /** Counts by the stages of one pipeline, or by the pipelines. */
  pipeline_statistics: publication([queryOf('deals').omit({ groupOption: true })], { statistics }),
  product_statistics: publication([queryOf('products')], { statistics }),
  sms_statistics: publication([SmsQuery], { statistics }),
  source_statistics: publication([queryOfOne('contact', 'company', 'leads')], { statistics }),
  task_statistics: publication([queryOf('tasks')], { statistics }),
}
