/*
 * Adds, changes, removes and switches web forms, starts their counts anew and lists them with the
 * deals that they brought. Each of these first asks for the right to see the settings. Starting
 * anew and listing are joined by countedFrom: the one sets it, and the other leaves out deals
 * created before it.
 */
import { CustomFieldsOf, Deals, WebForms } from 'backend/platform/kinds'
import { checkLinks } from 'backend/platform/links'
import { CompanyMe, type Me } from 'backend/platform/me'
import { store } from 'backend/record/newRecords'
import { withTags } from 'backend/record/tags'
import { writeViews } from 'backend/sites/webForm'
import { definitionOf } from 'model/channels/questions'
import { WebFormRow, type WebFormSettings } from 'model/channels/webFormMethods'
import { type WebFormField, WebFormRecord } from 'model/channels/webForms'
import { clean, partOf } from 'model/platform/schema'

export function addForm(me: Me, form: WebFormSettings): true {
  const fields = withTypes(me.needs('settings', 'show'), form.fields)
  store(me, WebForms, clean(WebFormRecord, { ...form, fields, author: me.id }))
  return true
}

export function editForm(me: Me, changes: Partial<WebFormSettings>, id: string): true {
  const before = me.needs('settings', 'show').wants(WebForms, id)
  // The types are worked out only when fields are sent; otherwise the key stays out and the stored
  // fields are not touched.
  const changed = withTags(me, { ...changes, ...(changes.fields && { fields: withTypes(me, changes.fields) }) })
  checkLinks(me, WebForms, changed, before)
  return me.change(WebForms, id, { ...changed, updatedAt: new Date() })
}

export const removeForm = (me: Me, id: string): true => me.needs('settings', 'show').remove(WebForms, id)

/** Two people who switch it off at the same moment do not switch it on again. */
export const switchForm = (me: Me, id: string, seen: 'active' | 'deactive'): true =>
  me.needs('settings', 'show').change(WebForms, id, { active: seen !== 'active' })

export function countAnew(me: Me, id: string): true {
  me.needs('settings', 'show').wants(WebForms, id)
  // Else those who have seen it just now would count again in a minute.
  writeViews(me.backend)
  // Both are set in one change, so that views and deals are counted from the same moment.
  return me.change(WebForms, id, { seenBy: 0, countedFrom: new Date() })
}

/** With all the deals that each has made, whoever may see them. */
export function formRows(me: Me): WebFormRow[] {
  const forms = me.needs('settings', 'show').find(WebForms, {}, { sort: { createdAt: -1 } })
  // A form that was never started anew counts from 1970, and so has all its deals.
  const since = new Map(forms.map(({ _id, countedFrom = new Date(0) }) => [_id, countedFrom]))
  // The name of the total carries each form's id and start, so starting one anew gives a different
  // name and not the old numbers.
  const outcomes = new CompanyMe(me.backend, me.tenantId, '', {}).total(
    Deals,
    {
      name: `web forms ${JSON.stringify([...since])}`,
      // A deal without a form, or from a form no longer listed, is held against infinity and never
      // counts.
      test: ({ webform = '', createdAt }) => createdAt >= (since.get(webform) ?? Number.POSITIVE_INFINITY),
    },
    {
      none: () => new Map<string, number>(),
      add(counts, { webform, status }, sign) {
        const outcome = `${webform} ${status}`
        // The sign lets a deal be taken out of the count as well as put in.
        counts.set(outcome, (counts.get(outcome) ?? 0) + sign)
      },
    },
  )
  return forms.map(form => {
    // A status of null is open, true is won and false is lost, written into the key as text. With
    // 2 under 'f1 null' and 1 under 'f1 true', lost falls back to 0 and leadsCount is 3.
    const [open, won, lost] = [null, true, false].map(status => outcomes.get(`${form._id} ${status}`) ?? 0) as [
      number,
      number,
      number,
    ]
    const counts = { leadsCount: open + won + lost, openLeads: open, successfulLeads: won, failedLeads: lost }
    return { ...partOf(WebFormRow, form), ...counts }
  })
}

/** How a field of the company's own is filled in; the form cannot know better. */
function withTypes(me: Me, fields: WebFormField[]): WebFormField[] {
  const own = me.find(CustomFieldsOf)
  // Overwrites a customType sent with the field, with undefined if no definition is found.
  return fields.map(field => ({ ...field, customType: definitionOf(field, own)?.type }))
}
