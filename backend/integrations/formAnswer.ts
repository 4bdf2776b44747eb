import { Notes } from 'backend/activity/kinds'
import { addCompany } from 'backend/companies/companies'
import { ClientCompanies } from 'backend/companies/kinds'
import { addContact } from 'backend/contacts/contacts'
import { Deals } from 'backend/deals/kinds'
import { addDeal } from 'backend/deals/newDeal'
import { makeLink } from 'backend/payments/payments'
import type { Backend } from 'backend/platform/backend'
import { caretaker } from 'backend/platform/caretakers'
import { ContactCategories, type Kind, UserGroups, Users } from 'backend/platform/kinds'
import { CompanyMe, type Me } from 'backend/platform/me'
import { type RecordOf, recordTables } from 'backend/platform/recordTables'
import { hashToken } from 'backend/platform/secrets'
import { textIn } from 'backend/platform/texts'
import { ContactSources, CustomFieldsOf, OwnCompanyCategories, OwnContactCategories, Tags } from 'backend/record/kinds'
import { whoHas, whoseAddress } from 'backend/record/similar'
import { Pipelines } from 'backend/staged/kinds'
import type { Document } from 'live/selector'
import { NoteRecord, type Owned } from 'model/activity/notes'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { PipelineRecord } from 'model/deals/pipelines'
import { type Answers, type Question, questionsOf } from 'model/integrations/questions'
import type { WebFormRecord } from 'model/integrations/webForms'
import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import { clean, longest } from 'model/platform/schema'
import { optionsOf, valuesForAdd } from 'model/record/customFieldValues'
import type { CustomerKind } from 'model/record/recordKinds'

/** A form acts for its company, under its own name. */
export const formMe = (backend: Backend, tenant: string, { name }: WebFormRecord) =>
  new CompanyMe(backend, tenant, name, {
    contacts: ['show', 'add'],
    companies: ['show', 'add'],
    deals: ['show', 'add', 'edit'],
  })

export const questionsIn = (me: Me, form: WebFormRecord) => questionsOf(form, me.find(CustomFieldsOf))

/**
 * Makes a customer and a deal of what a visitor has answered, with their notes: all of it, or nothing. Nobody is refused
 * for what the company has changed since it made the form. `page` is the id that his page came with: the same words from
 * there are the same answer sent again, and other words another one, so that he never changes what stands already. Gives
 * back the id of the deal.
 */
export function storeAnswer(me: Me, form: WebFormRecord, page: string, given: Answers): string {
  const id = hashToken(JSON.stringify([page, given])).slice(0, 17)
  me.transaction(() => {
    if (!me.get(Deals, id)) new FormAnswer(me, form, id, given).store()
  })
  return id
}

class FormAnswer {
  readonly #questions: Question[]
  /** Answers that no record takes: they stand in the note of the deal. */
  readonly #left: string[] = []
  readonly #common: Pick<DealRecord, 'responsibleUser' | 'groupId' | 'tagIds'> & { contactSource: string }

  constructor(
    private readonly me: Me,
    private readonly form: WebFormRecord,
    private readonly id: string,
    private readonly given: Answers,
  ) {
    const asked = questionsIn(me, form)
    this.#questions = asked.filter(question => this.#textOf(question))
    // What he wrote into a field that was deleted since he opened the page; of a choice there is only the id.
    for (const { _id, value, customType = '' } of form.fields) {
      const typed = given[_id]?.join('').trim()
      const isGone = asked.every(question => question._id !== _id)
      if (typed && isGone && ['input', 'textarea'].includes(customType)) this.#left.push(lineOf(value, typed))
    }
    this.#common = {
      responsibleUser: caretaker(me, form.respon, form.author) ?? 'none',
      groupId: this.#known(form.groupId, UserGroups) ?? 'none',
      tagIds: form.tagIds.filter(tag => me.get(Tags, tag)),
      contactSource: this.#known(form.source, ContactSources) ?? 'none',
    }
  }

  store() {
    const { me, form, id } = this
    const company = this.#customer('company')
    // A company that was there already keeps its people: somebody has to look at him first.
    const contacts = this.#customer('contact', company === `${id}-company` ? company : undefined)
    const [name = form.name] = this.#questions
      .filter(({ content }) => content === 'name')
      .map(question => this.#textOf(question))
    const leadname = [form.prefix, name].filter(Boolean).join(' ').slice(0, longest.name)
    const currency = form.currency || me.tenant.currency
    const deal = DealRecord.omit({ pipe: true, lineDates: true }).parse({
      _id: id,
      leadname,
      line: this.#stage(),
      contacts,
      company,
      budget: form.lead_budget,
      currency,
      date: form.lead_date,
      ...this.#common,
      customFields: this.#ownFields('lead'),
    })
    const { contactSource } = this.#common
    addDeal(
      me,
      { ...deal, currency, contactSource, status: null },
      { webform: form._id, tell: form.notifyUser ? [form.notifyUser] : [] },
    )
    this.#note({ lead_id: id }, [...this.#texts('lead', 'note'), ...this.#left])
  }

  /** Who is known is linked and stays as he is. */
  #customer(kind: CustomerKind, employer?: string): string | undefined {
    const { me, form, id } = this
    const [name] = this.#texts(kind, 'name')
    const [number] = this.#texts(kind, 'mobile')
    const known = this.#owner(kind) ?? (kind === 'company' ? this.#namedAgain(name) : undefined)
    if (known || !name) {
      const own = this.#questions.filter(({ type }) => type === kind)
      this.#left.push(...own.map(question => lineOf(question.value, this.#textOf(question))))
      return known?._id
    }
    const _id = `${id}-${kind}`
    // The deal of the same answer was deleted, he was not.
    if (me.get<Document>(recordTables[kind], _id)) return _id
    const record = {
      _id,
      ...this.#common,
      customFields: this.#ownFields(kind),
      phones: number ? [{ type: kind === 'contact' ? 'mobile' : 'work', number }] : [],
      emails: this.#texts(kind, 'formEmail').map(value => ({
        type: kind === 'contact' ? 'private' : 'company',
        value,
      })),
    }
    if (kind === 'contact') {
      const contactCategory = this.#known(form.contactCategory, ContactCategories, OwnContactCategories)
      const contact = { ...record, contactname: name, company: employer, contactCategory }
      addContact(me, ContactRecord.parse(clean(ContactRecord, contact)))
    } else {
      const contactCategory = this.#known(form.companyCategory, ContactCategories, OwnCompanyCategories)
      addCompany(me, CompanyRecord.parse(clean(CompanyRecord, { ...record, companyname: name, contactCategory })))
    }
    this.#note(kind === 'contact' ? { contact_id: _id } : { company_id: _id }, this.#texts(kind, 'note'))
    return _id
  }

  #owner<Name extends CustomerKind>(kind: Name): RecordOf[Name] | undefined {
    const byNumber = this.#texts(kind, 'mobile').flatMap(number => whoHas(this.me, kind, number))
    return byNumber[0] ?? this.#texts(kind, 'formEmail').flatMap(address => whoseAddress(this.me, kind, address))[0]
  }

  /** Others may have a company of the same name, but he works there. */
  #namedAgain(name = '') {
    const company = this.me.get(ClientCompanies, this.#owner('contact')?.company ?? '')
    return company && fold(company.companyname) === fold(name) ? company : undefined
  }

  #note(owner: Owned, texts: string[]) {
    if (texts.length === 0) return
    const [ownerId] = Object.values(owner)
    const note = { _id: `${ownerId}-note`, ...owner, text: texts.join('\n'), user_name: this.form.name }
    this.me.insertMissing(Notes, [NoteRecord.parse(clean(NoteRecord, note))])
  }

  /**
   * The one that the form names, else the first one that takes deals, of its own pipeline if that has any. Where the
   * company has archived all of them, an archived one, and where it has none, a first one is made.
   */
  #stage(): string {
    const { pipe, line } = this.form
    const all = this.me.find(Pipelines, {}, { sort: { index: 1 } })
    const stages = [...all.filter(({ _id }) => _id === pipe), ...all].flatMap(({ archive, lines }) =>
      lines
        .toSorted((one, other) => one.index - other.index)
        .map(stage => ({ _id: stage._id, isOpen: !archive && !stage.archive })),
    )
    const open = stages.filter(({ isOpen }) => isOpen)
    return (open.find(({ _id }) => _id === line) ?? open[0] ?? stages[0])?._id ?? this.#firstStage(all.length + 1)
  }

  #firstStage(index: number): string {
    const { me, form } = this
    const name = textIn(me.get(Users, this.#common.responsibleUser ?? '')?.profile.language)('webForm.firstStage')
    const stage = { _id: newId(), name, index: 1 }
    me.insert(Pipelines, PipelineRecord.parse({ pipe: form.name, index, lines: [stage] }))
    return stage._id
  }

  #known(id = '', ...kinds: Kind<Document>[]) {
    return kinds.some(kind => this.me.get(kind, id)) ? id : undefined
  }

  #texts(type: Question['type'], content: string): string[] {
    return this.#questions
      .filter(question => question.type === type && question.content === content)
      .map(question => this.#textOf(question))
  }

  #ownFields(type: Question['type']) {
    const asked = this.#questions.filter(question => question.type === type)
    return valuesForAdd(
      asked.flatMap(({ definition }) => definition ?? []),
      Object.fromEntries(asked.map(({ _id, content }) => [content, this.given[_id] ?? []])),
    )
  }

  /** He may have chosen what the company has taken out since he opened the page. */
  #textOf({ _id, definition }: Question): string {
    const given = this.given[_id] ?? []
    const options = definition ? optionsOf(definition) : []
    const named = given.flatMap(id => options.find(option => option._id === id)?.name ?? [])
    return (options.length > 0 ? named : given.map(one => one.trim())).join(', ')
  }
}

/** "Name: Ann", and "Your name? Ann". */
const lineOf = (question: string, answer: string) => `${question}${/[?:]\s*$/.test(question) ? '' : ':'} ${answer}`

/** Where the visitor can pay, if the form asks for it. Without a link the deal stays all the same. */
export async function paymentFor(me: Me, { paymentLink }: WebFormRecord, dealId: string): Promise<string | undefined> {
  const made = me.get(Deals, dealId)?.paymentLink?.link
  if (!paymentLink || made) return made
  try {
    return (await makeLink(me, 'deal', { ...paymentLink, paymentId: dealId })).link
  } catch {
    // The company has been told why in the log, or has no payment service any more.
    return undefined
  }
}
