import { formMe, paymentFor, questionsIn, storeAnswer } from 'backend/integrations/formAnswer'
import { noteView, writeViews } from 'backend/integrations/formViews'
import { WebForms } from 'backend/integrations/kinds'
import { addressOf } from 'backend/platform/addressOf'
import { Attempts } from 'backend/platform/attempts'
import type { Backend } from 'backend/platform/backend'
import { isSameSecret } from 'backend/platform/secrets'
import { textIn } from 'backend/platform/texts'
import { Turns } from 'backend/platform/turns'
import type { FastifyInstance, FastifyReply } from 'fastify'
import { type Answers, problemIn, type Question } from 'model/integrations/questions'
import type { WebFormRecord } from 'model/integrations/webForms'
import { newId } from 'model/platform/ids'
import { longest } from 'model/platform/schema'
import { formScript } from './formScript'
import { html, type Markup } from './html'
import { sendPage } from './page'

const path = '/form/:id'
/** In bytes: a letter that is not Latin takes six on its way. */
const longestAnswer = 1_000_000
/**
 * All others wait while a longer one is read, and it stays in memory for good. So it counts as several, and before it is
 * known what stands in it.
 */
const usualAnswer = 20_000
/** With every box that somebody may tick. */
const mostEntries = 5_000
/** What browsers take in a field of several lines. Each new line has two signs on its way. */
const longestText = 20_000

/** A whole office may answer from one address, but no machine fills the CRM from there. */
const answersOfAddress = new Attempts(30)
const turns = new Turns(2, 200)

/** The page of a web form, for visitors of the company's own site. */
export async function serveWebForms(http: FastifyInstance, { backend }: { backend: Backend }) {
  http.addContentTypeParser(
    'application/x-www-form-urlencoded',
    { parseAs: 'string', bodyLimit: longestAnswer },
    (_request, body, done) => done(null, body),
  )

  http.get(path, ({ params, query }, reply) => {
    const found = formAt(backend, params, query)
    if (!found?.form.active) return sendClosed(reply, found)
    noteView(backend, found.tenant, found.form._id)
    return new FormPage(backend, found).send(reply, newId())
  })

  http.post(path, async ({ params, query, body, raw }, reply) => {
    const found = formAt(backend, params, query)
    if (!found?.form.active) return sendClosed(reply, found)
    const page = new FormPage(backend, found)
    const address = addressOf(raw)
    const text = typeof body === 'string' ? body : ''
    const isLong = text.length > usualAnswer
    if (isLong && !isTakenFrom(address, text.length)) return page.send(reply, newId(), { problem: 'tooMany' })

    const sent = new URLSearchParams(text.split('&', mostEntries + 1).length > mostEntries ? '' : text)
    const given = page.answersIn(sent)
    const id = page.idIn(sent)
    if (!id) return page.send(reply, newId(), { given, problem: 'failed' })
    if (page.isWrong(given)) return page.send(reply, id, { given })
    if (!isLong && !isTakenFrom(address)) return page.send(reply, id, { given, problem: 'tooMany' })
    try {
      return await turns.take(address, () => page.take(reply, id, given))
    } catch (error) {
      console.error(error)
      return page.send(reply, id, { given, problem: 'failed' })
    }
  })
}

function isTakenFrom(address: string, length = 1): boolean {
  if (answersOfAddress.exceeded(address)) return false
  for (let counted = 0; counted < length; counted += usualAnswer) answersOfAddress.add(address)
  return true
}

interface Found {
  tenant: string
  form: WebFormRecord
  /** It stands in a page of the company's own site. */
  isEmbedded: boolean
}

function formAt({ store, tenants }: Backend, params: unknown, query: unknown): Found | undefined {
  const { id } = params as { id: string }
  const isEmbedded = 'embeded' in (query as object)
  for (const tenant of tenants) {
    const form = store.table(WebForms, tenant).get(id)
    if (form) return { tenant, form, isEmbedded }
  }
}

function sendClosed(reply: FastifyReply, found?: Found) {
  const form = found?.form
  const language = form?.language ?? 'az'
  const words = textIn(language)(form ? 'publicForm.switchedOff' : 'publicForm.notFound')
  const body = html`${found && headingOf(found)}<p class="words">${words}</p>`
  return sendPage(reply, {
    status: form ? 200 : 404,
    language,
    title: form?.name ?? 'Tolvan',
    body,
    script: formScript,
    isEmbeddable: true,
  })
}

/** A site around it has words of its own to be seen; whoever follows a link sees nothing else. */
const headingOf = ({ form, isEmbedded }: Found) => html`<h1${isEmbedded && html` class="heard"`}>${form.name}</h1>`

interface Sent {
  given: Answers
  problem?: 'failed' | 'tooMany'
}

class FormPage {
  readonly #form: WebFormRecord
  readonly #me
  readonly #questions: Question[]
  readonly #text: (key: string) => string

  constructor(
    private readonly backend: Backend,
    private readonly found: Found,
  ) {
    const { tenant, form } = found
    this.#form = form
    this.#me = formMe(backend, tenant, form)
    this.#questions = questionsIn(this.#me, form)
    const text = textIn(form.language)
    this.#text = key => text(`publicForm.${key}`)
  }

  /** No more than somebody can type there: to check pages of text takes long. */
  answersIn(sent: URLSearchParams): Answers {
    const longOnes = new Set(this.#questions.flatMap(({ _id, input }) => (input === 'longText' ? _id : [])))
    const answers = this.#form.fields.map(({ _id, customType }) => {
      const isLong = longOnes.has(_id) || customType === 'textarea'
      return [_id, sent.getAll(_id).map(typed => typed.slice(0, isLong ? 2 * longestText : longest.name))]
    })
    return Object.fromEntries(answers)
  }

  isWrong = (given: Answers) => this.#questions.some(question => problemIn(question, given[question._id]))

  /** The page is made with the id of its answer, so that one which is sent twice counts once. Nobody else can make one. */
  idIn(sent: URLSearchParams): string | undefined {
    const [id = '', mark] = (sent.get('answer') ?? '').split('.')
    return isSameSecret(mark, this.#markOf(id)) ? id : undefined
  }

  #markOf = (id: string) => this.backend.vault.sign(`answer ${this.#form._id} ${id}`)

  async take(reply: FastifyReply, id: string, given: Answers) {
    const deal = storeAnswer(this.#me, this.#form, id, given)
    // No form has more deals than views.
    writeViews(this.backend)
    const link = await paymentFor(this.#me, this.#form, deal)
    return this.#sendBody(
      reply,
      html`<p class="words" role="status">${this.#form.sMessage || this.#text('thanks')}</p>
${link && html`<p><a class="button" href="${link}" target="_top">${this.#text('pay')}</a></p>`}`,
    )
  }

  send(reply: FastifyReply, id: string, { given, problem }: Partial<Sent> = {}) {
    const { inMessage } = this.#form
    const body = html`${inMessage && html`<p class="words">${inMessage}</p>`}
<form method="post" novalidate>
<input type="hidden" name="answer" value="${id}.${this.#markOf(id)}">
${this.#questions.map(question => this.#field(question, given))}
${problem && html`<p class="wrong" role="alert">${this.#text(problem)}</p>`}
<div class="foot"><button>${this.#text('send')}</button><span>Tolvan</span></div>
</form>`
    return this.#sendBody(reply, body, problem === 'tooMany' ? 429 : given ? 422 : 200)
  }

  #sendBody(reply: FastifyReply, body: Markup, status?: number) {
    const { name, language } = this.#form
    const page = html`${headingOf(this.found)}${body}`
    return sendPage(reply, { status, language, title: name, body: page, script: formScript, isEmbeddable: true })
  }

  #field(question: Question, answers?: Answers): Markup {
    const { _id, value: label, required, input } = question
    const given = answers?.[_id] ?? []
    const problem = answers && problemIn(question, given)
    const words = html`${label}${required && html` <span class="required">*</span>`}`
    const below = problem && html`<span class="wrong" id="${_id}-wrong">${this.#text(problem)}</span>`
    const common = html`name="${_id}"${problem && html` aria-invalid="true" aria-describedby="${_id}-wrong"`}`
    if (input === 'radio' || input === 'checkbox')
      return html`<fieldset class="asked"><legend>${words}</legend><div class="options">
${question.options.map(
  option =>
    html`<label><input type="${input}" ${common} value="${option._id}"${given.includes(option._id) && html` checked`}${required && input === 'radio' && html` required`}> ${option.name}</label>`,
)}
</div>${below}</fieldset>`
    return html`<label class="asked"><span>${words}</span>${controlOf(question, given, html`${common}${required && html` required`}`, this.#text('choose'))}${below}</label>`
  }
}

function controlOf({ input, options }: Question, given: readonly string[], common: Markup, choose: string): Markup {
  const [typed = ''] = given
  if (input === 'longText') return html`<textarea ${common} maxlength="${longestText}">${typed}</textarea>`
  if (input === 'select')
    return html`<select ${common}><option value="">${choose}</option>${options.map(
      ({ _id, name }) => html`<option value="${_id}"${_id === typed && html` selected`}>${name}</option>`,
    )}</select>`
  // A field for numbers would refuse "12,5" where people write it so.
  const type = input === 'number' ? html`type="text" inputmode="decimal"` : html`type="${input}"`
  return html`<input ${type} ${common} maxlength="${longest.name}" value="${typed}">`
}
