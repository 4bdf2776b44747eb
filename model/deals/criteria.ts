import { bound, contains, criterion, ofDealsAndProjects, within } from 'model/record/criterion'

/** All that such records can be searched by. */
export const dealCriteria = {
  ...ofDealsAndProjects,
  leadname: contains('leadname'),
  /** Only a deal that was won owes anything. */
  debt: { ...ofDealsAndProjects.debt, also: 'status' },
  debtStatus: { ...ofDealsAndProjects.debtStatus, also: 'status' },
  product: criterion('choice', 'offersProduct')('offers'),
  lead_perc_start: bound('lead_perc', 'start'),
  lead_perc_end: bound('lead_perc', 'end'),
  /** When it was won or lost, or else added. */
  latestDay: { ...within('latestDay'), right: 'endDay', also: 'createdAt' },
  /** The form on a web site that it came from: an id, or "any". */
  webform: { ...contains('webform'), comparison: 'isOrAny' as const },
}
