/*
 * Builds a small second company with its own contacts, companies, pipeline and deals, which refer
 * to each other by fixed ids beginning with 'next'. People and companies are first written as
 * plain rows and turned into records at the end, while the pipeline is made before the deals
 * because they take its stage ids. All of the contacts, companies and deals belong to one user,
 * demoUserneighbour.
 */
import { prepareReachable } from 'backend/platform/reachable'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { PipelineRecord } from 'model/deals/pipelines'
import { defaultCurrencyId } from 'model/platform/codes'
import { day, saved } from './chance'
import { sharedNumber } from './contacts'

/** What the company next door has for itself: nobody of ours may ever see it. */
export function foundNeighbours() {
  // The numbers are spelled in different ways on purpose of variety in the data: the first is the
  // number shared with our own contacts, stripped of its spaces. The last person has no company.
  const people = [
    { contactname: 'Səbinə Qarayeva', number: sharedNumber.replaceAll(' ', ''), company: 'nextCompany1' },
    { contactname: 'Cavid Mustafazadə', number: '+994 55 014 90 02', company: 'nextCompany1' },
    { contactname: 'Həcər Bünyadova', number: '070 014 90 03', company: 'nextCompany2' },
    { contactname: 'Elman Şükürov', number: '(051) 014-90-04', company: undefined },
  ].map((person, index) => ({ _id: `nextContact${index + 1}`, ...person }))

  const companies = [
    { _id: 'nextCompany1', companyname: 'Körpü Servis MMC', number: '012 014 90 11' },
    { _id: 'nextCompany2', companyname: 'Sahil Təmir', number: '012 014 90 12' },
  ]

  const pipeline = saved(PipelineRecord, {
    _id: 'nextPipeline',
    pipe: 'Servis',
    index: 1,
    lines: ['Müraciət', 'Təmir', 'Təhvil'].map((name, index) => ({
      _id: `nextStage${index + 1}`,
      name,
      index: index + 1,
    })),
  })
  // One deal per stage, so the slice may not be longer than the pipeline's three lines. Budgets
  // come to 150, 220 and 290, and the stages were entered one, two and three days ago.
  const deals = people.slice(0, 3).map(({ contactname, company, ...person }, index) =>
    saved(DealRecord, {
      _id: `nextDeal${index + 1}`,
      leadname: `Kondisioner, ${contactname}`,
      contacts: person._id,
      company,
      pipe: pipeline._id,
      line: pipeline.lines[index]!._id,
      index: 1,
      budget: 150 + 70 * index,
      lineDates: [{ line_id: pipeline.lines[index]!._id, sDate: day(-index - 1), eDate: null }],
      currency: defaultCurrencyId,
      ...owned,
    }),
  )

  // A company's contacts are gathered from the people's company field, so the two sides agree:
  // nextCompany1 gets nextContact1 and nextContact2.
  return {
    pipelines: [pipeline],
    deals,
    contacts: people.map(({ _id, contactname, number, company }) =>
      prepareReachable(
        saved(ContactRecord, { _id, contactname, company, phones: [{ type: 'mobile', number }], ...owned }),
      ),
    ),
    companies: companies.map(({ _id, companyname, number }) =>
      prepareReachable(
        saved(CompanyRecord, {
          _id,
          companyname,
          phones: [{ type: 'city', number }],
          contacts: people.filter(({ company }) => company === _id).map(person => person._id),
          ...owned,
        }),
      ),
    ),
  }
}

/**
 * Stands below the function that spreads it, which works because the function body reads it when
 * called; a call while this module is still loading would throw.
 */
const owned = { responsibleUser: 'demoUserneighbour', author: 'demoUserneighbour', followers: ['demoUserneighbour'] }
