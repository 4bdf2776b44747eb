import { Deals } from 'backend/deals/kinds'
import { caretaker } from 'backend/platform/caretakers'
import { checkLinks } from 'backend/platform/links'
import { CompanyMe, type Me } from 'backend/platform/me'
import { hashToken } from 'backend/platform/secrets'
import { CustomFieldsOf } from 'backend/record/kinds'
import { mergedChanges } from 'backend/record/mergedChanges'
import { store } from 'backend/record/newRecords'
import { withTags } from 'backend/record/tags'
import { Pipelines } from 'backend/staged/kinds'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { isHidden } from 'model/accounts/rights'
import { definitionOf } from 'model/integrations/questions'
import { type SeenLists, WebFormRow, type WebFormSettings } from 'model/integrations/webFormMethods'
import { type WebFormField, WebFormRecord } from 'model/integrations/webForms'
import { clean, partOf } from 'model/platform/schema'
import { writeViews } from './formViews'
import { WebForms } from './kinds'

/** Visitors and other companies read the id in the pages where the form stands, so nobody chooses it. */
export function addForm(me: Me, form: WebFormSettings): true {
  mustHaveStage(me.needs('settings', 'show'))
  const _id = hashToken(`${me.tenantId} ${form._id}`).slice(0, 17)
  store(me, WebForms, clean(WebFormRecord, { ...withTypes(me, form), _id, author: me.id }))
  return true
}

function mustHaveStage(me: Me) {
  if (me.find(Pipelines).every(({ lines }) => lines.length === 0)) throw new CallError('board.noPipeline')
}

export function editForm(me: Me, changes: Partial<WebFormSettings>, id: string, seen: Partial<SeenLists> = {}): true {
  const before = me.needs('settings', 'show').wants(WebForms, id)
  mustHaveStage(me)
  const [opened, sent] = [withTypes(me, seen), withTypes(me, withTags(me, changes))]
  const changed: Partial<WebFormSettings> = mergedChanges(withTypes(me, before), opened, sent)
  if (changed.fields) changed.fields = askedOnce(changed.fields, without(sent.fields, opened.fields))
  checkLinks(me, WebForms, changed, before)
  return me.change(WebForms, id, { ...changed, updatedAt: new Date() })
}

const without = (questions: WebFormField[] = [], others: WebFormField[] = []) =>
  questions.filter(question => !others.some(other => isSame(question, other)))

/** Where two people have worded the same question, the later one has the last word. */
const askedOnce = (questions: WebFormField[], latest: WebFormField[]) =>
  questions.filter(
    question =>
      latest.some(other => isSame(question, other)) ||
      !latest.some(
        ({ _id, type, content }) => _id === question._id || (type === question.type && content === question.content),
      ),
  )

export const removeForm = (me: Me, id: string): true => me.needs('settings', 'show').remove(WebForms, id)

/** Two people who switch it off at the same moment do not switch it on again. */
export const switchForm = (me: Me, id: string, seen: 'active' | 'deactive'): true =>
  me.needs('settings', 'show').change(WebForms, id, { active: seen !== 'active' })

export function countAnew(me: Me, id: string): true {
  me.needs('settings', 'show').wants(WebForms, id)
  // Else those who have seen it just now would count again in a minute.
  writeViews(me.backend)
  return me.change(WebForms, id, { seenBy: 0, countedFrom: new Date() })
}

/** With all the deals that each has made, whoever may see them. */
export function formRows(me: Me): WebFormRow[] {
  const forms = me.needs('settings', 'show').find(WebForms, {}, { sort: { createdAt: -1 } })
  const since = new Map(forms.map(({ _id, countedFrom = new Date(0) }) => [_id, countedFrom]))
  const outcomes = new CompanyMe(me.backend, me.tenantId).total(
    Deals,
    {
      name: `web forms ${JSON.stringify([...since])}`,
      test: ({ webform = '', createdAt }) => createdAt >= (since.get(webform) ?? Number.POSITIVE_INFINITY),
    },
    {
      none: () => new Map<string, number>(),
      add(counts, { webform, status }, sign) {
        const outcome = `${webform} ${status}`
        counts.set(outcome, (counts.get(outcome) ?? 0) + sign)
      },
    },
  )
  const knowsOutcomes = !isHidden(me.rights, 'deals', 'status')
  return forms.map(form => {
    const made = (status: boolean | null) => outcomes.get(`${form._id} ${status}`) ?? 0
    const [open, won, lost] = [made(null), made(true), made(false)]
    const counts = {
      leadsCount: open + won + lost,
      ...(knowsOutcomes && { openLeads: open, successfulLeads: won, failedLeads: lost }),
    }
    // Whoever gets the new deals today, also where somebody else was chosen who has left.
    const respon = caretaker(me, form.respon, form.author)
    return { ...partOf(WebFormRow, form), respon, ...counts }
  })
}

/** Says how fields of the company's own are filled in; the form cannot know better. */
function withTypes<Form extends Partial<Pick<WebFormSettings, 'fields'>>>(me: Me, form: Form): Form {
  if (!form.fields) return form
  const own = me.find(CustomFieldsOf)
  const fields = form.fields.map(({ customType: _, ...field }) => {
    const definition = definitionOf(field, own)
    return definition ? { ...field, customType: definition.type } : field
  })
  return { ...form, fields }
}
