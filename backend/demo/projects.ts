/*
 * Makes sixty projects out of the first sixty won deals, taking over the customer, budget and
 * source of each. A drawn status decides the rest: how far the project has come, whether it has
 * started and which dates it has. Every second deal passed in is itself changed to point to its
 * project, so use the deals after this call if they should carry the link.
 */
import type { DealRecord } from 'model/deals/deals'
import { defaultCurrencyId } from 'model/platform/codes'
import { ProjectRecord } from 'model/projects/projects'
import { chanceOf, day, numbered, saved } from './chance'
import { customValues } from './customFields'
import { endOf, stagePeriods } from './deals'
import { ownership, someTags } from './ownership'
import { failReasons, planningPipelines } from './settings'

const subjects = [
  'Mətbəxin qurulması',
  'Çay evinin açılışı',
  'Qəhvə guşəsi',
  'Soyuducu vitrinlərin quraşdırılması',
  'Degustasiya günü',
  'Sərgi stendi',
  'Bayram yarmarkası',
  'Barista təlimi',
]

/** What was sold and is now being carried out: planned, running, completed or failed. */
export function foundProjects(deals: DealRecord[]) {
  const chance = chanceOf('projects')
  const won = deals.filter(({ status }) => status === true)
  // The last position given out in each line, across all projects, so that cards in a line are
  // numbered 1, 2, 3 without gaps.
  const cards = new Map<string, number>()

  return numbered(60, nth => {
    // There must be at least sixty won deals; with fewer, the next line fails on undefined.
    const deal = won[nth]!
    const owned = ownership(chance, deal.endDay!)
    // Repeated values are weights: three in six are open, two completed and one failed.
    const status = chance.oneOf([null, null, null, true, true, false])
    // A closed project has always started; only an open one can still be merely planned.
    const started = status !== null || chance.happens(60)
    const endDay = endOf(chance, owned.createdAt)

    const pipeline = chance.oneOf(planningPipelines)
    // A completed project stands in the last line, so with four lines reached is 3. Open and
    // failed ones may stand in any.
    const reached = status ? pipeline.lines.length - 1 : chance.between(0, pipeline.lines.length - 1)
    const line = pipeline.lines[reached]!._id
    const index = (cards.get(line) ?? 0) + 1
    cards.set(line, index)

    // The slice ends at reached + 1 because its end is exclusive and the present line needs a
    // period too. An open project that has started gets a planned endDate between 5 days ago and
    // 45 ahead, so some are overdue.
    const project = saved(ProjectRecord, {
      _id: `demoProject${nth + 1}`,
      projectname: `${chance.oneOf(subjects)}, ${deal.leadname.split(', ').at(-1)}`,
      contacts: deal.contacts,
      company: deal.company,
      budget: deal.budget,
      currency: defaultCurrencyId,
      pipe: pipeline._id,
      line,
      lineDates: stagePeriods(chance, pipeline.lines.slice(0, reached + 1), owned.createdAt, endDay, status !== null),
      index,
      status,
      endDay: status === null ? undefined : endDay,
      fail_reason: status === false ? chance.oneOf(failReasons)._id : undefined,
      started,
      startDate: started ? owned.createdAt : undefined,
      endDate: started ? (status === null ? day(chance.between(-5, 45), 18) : endDay) : undefined,
      project_perc: chance.happens(50) ? chance.between(2, 9) * 10 : undefined,
      tagIds: someTags(chance),
      voen: deal.voen,
      contactSource: deal.contactSource,
      customFields: customValues(chance, 'projects'),
      ...owned,
    })
    // The first half was opened from the deal, the others on their own for the same customer.
    if (nth % 2 === 0) Object.assign(deal, { project_id: project._id, project_name: project.projectname })
    return project
  })
}
