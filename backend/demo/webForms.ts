/*
 * Defines three web forms of the demo company and marks the deals that came in through them. The
 * forms are built once at load from shared field definitions. Deals are matched afterwards by
 * source and pipeline, so the ids used here must be those of the dictionaries and pipelines.
 */
import type { DealRecord } from 'model/deals/deals'
import { WebFormRecord } from 'model/integrations/webForms'
import { defaultCurrencyId } from 'model/platform/codes'
import type { z } from 'zod'
import { day, saved } from './chance'

const year = day(0).getFullYear()

/**
 * Shared by the forms. A form that needs another type or label spreads the field and overrides
 * that part, as the wholesale form does to ask for a company; the original stays untouched.
 */
const name = { _id: 'name', required: true, type: 'contact', content: 'name', value: 'Ad, soyad' } as const
const mobile = { _id: 'mobile', required: true, type: 'contact', content: 'mobile', value: 'Mobil nömrə' } as const
const email = { _id: 'email', type: 'contact', content: 'formEmail', value: 'E-poçt' } as const
const message = { _id: 'message', type: 'lead', content: 'note', value: 'Mesajınız' } as const

/**
 * Typed as the input of the schema, so a form may leave out what the schema does not demand, such
 * as active or prefix.
 */
const forms: z.input<typeof WebFormRecord>[] = [
  {
    _id: 'siteForm',
    name: 'Sayt müraciəti',
    pipe: 'sales',
    line: 'newRequest',
    source: 'website',
    respon: 'demoUserseller',
    notifyUser: 'demoUsermanager',
    author: 'demoUserdemo',
    inMessage: 'Nə lazım olduğunu yazın, iş günündə bir saat içində zəng edəcəyik.',
    tagIds: ['season'],
    seenBy: 1312,
    createdAt: day(-390, 11),
    updatedAt: day(-6, 15),
    fields: [
      name,
      mobile,
      email,
      {
        _id: 'interests',
        type: 'contact',
        content: 'contactInterests',
        customType: 'checkbox',
        value: 'Sizi nə maraqlandırır?',
      },
      message,
    ],
  },
  {
    _id: 'orderForm',
    name: 'Topdan sifariş',
    pipe: 'wholesale',
    line: 'enquiry',
    source: 'website',
    respon: 'demoUsermurad',
    author: 'demoUserdemo',
    prefix: 'Topdan:',
    lead_budget: 2000,
    seenBy: 418,
    createdAt: day(-380, 14),
    updatedAt: day(-120, 10),
    fields: [
      { ...name, type: 'company', value: 'Şirkətin adı' },
      { ...mobile, type: 'company' },
      { ...email, type: 'company' },
      message,
    ],
  },
  {
    _id: 'fairForm',
    name: `Qida sərgisi ${year}`,
    pipe: 'wholesale',
    line: 'samples',
    source: 'exhibition',
    respon: 'demoUsermurad',
    author: 'demoUsermanager',
    active: false,
    seenBy: 96,
    createdAt: day(-370, 9),
    updatedAt: day(-360, 18),
    fields: [name, mobile],
  },
]
/**
 * The common values come after the spread, so they replace whatever a form says itself. A form
 * that is to differ in one of them needs the order changed.
 */
export const webForms = forms.map(form =>
  saved(WebFormRecord, {
    ...form,
    currency: defaultCurrencyId,
    sMessage: 'Təşəkkür edirik! Tezliklə sizinlə əlaqə saxlayacağıq.',
    contactCategory: 'possibleClient',
    companyCategory: 'possibleClient',
  }),
)

/** The deals whose customers have filled in a form on the site or at the fair; nothing else about them is different. */
export function fromWebForms(deals: DealRecord[]): DealRecord[] {
  return deals.map(deal => {
    // The first match wins, and today no two forms share both source and pipeline. An inactive
    // form is given only to deals that are no longer open: a wholesale deal from the exhibition
    // gets fairForm once its status is true or false, but not while it is null.
    const form = webForms.find(
      ({ source, pipe, active }) =>
        source === deal.contactSource && pipe === deal.pipe && (active || deal.status !== null),
    )
    // A copy is returned for a match, so the deals passed in are not changed; the others are
    // handed back as they are.
    return form ? { ...deal, webform: form._id } : deal
  })
}
