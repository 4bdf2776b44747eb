import type { OpenWidget, WidgetAnswer } from 'model/telephony/widget'
import { style } from './callbackStyle'

// Runs in the pages of other sites, as a file of its own: it needs nothing of them, and their styles do not reach it.

declare global {
  interface Window {
    Tolvan_Pro_Callback_ID?: string
    Tolvan_Pro_Callback_Language?: string
  }
}

const { src = window.location.href } = (document.currentScript ?? {}) as Partial<HTMLScriptElement>
const language = window.Tolvan_Pro_Callback_Language ?? 'az'

const asked = (more: Record<string, string> = {}) =>
  new URLSearchParams({
    widget: window.Tolvan_Pro_Callback_ID ?? '',
    language,
    page: window.location.href,
    ...more,
  })
const addressOf = (name: string) => new URL(`/callback/${name}`, src)

/** An element with attributes and whatever stands in it; what others have typed stays text. */
function make<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  attributes: Record<string, string> = {},
  ...inside: (Node | string)[]
): HTMLElementTagNameMap[Name] {
  const element = document.createElement(name)
  for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, value)
  element.append(...inside)
  return element
}

/** Without a secure page browsers have no ready ids. */
const newId = () => Array.from(crypto.getRandomValues(new Uint8Array(12)), byte => byte.toString(36)).join('')

async function show() {
  const answer = await fetch(`${addressOf('widget')}?${asked()}`)
  // Switched off, or made for other pages.
  if (!answer.ok) return
  const widget: OpenWidget = await answer.json()
  if (!widget.now && widget.days.length === 0) return

  const { texts } = widget
  const panel = make('section', { role: 'dialog', 'aria-label': widget.title, hidden: '' })
  const opener = make('button', { type: 'button', class: 'opener', 'aria-expanded': 'false' })
  function turn(isOpen: boolean) {
    // Whoever comes back after his request may have another one.
    if (isOpen) panel.querySelector('.thanks')?.replaceWith(formFor(widget))
    panel.hidden = !isOpen
    opener.setAttribute('aria-expanded', `${isOpen}`)
    opener.setAttribute('aria-label', isOpen ? texts.close : texts.askForCall)
    if (isOpen) panel.querySelector<HTMLElement>('input, select')?.focus()
    else opener.focus()
  }
  opener.addEventListener('click', () => turn(!!panel.hidden))
  panel.addEventListener('keydown', ({ key }) => {
    if (key === 'Escape') turn(false)
  })
  panel.append(make('h2', {}, widget.title), formFor(widget))
  opener.setAttribute('aria-label', texts.askForCall)

  const frame = make('div', { class: 'widget', lang: language, 'data-position': widget.position }, panel, opener)
  frame.style.setProperty('--main', widget.mainColor)
  frame.style.setProperty('--font', widget.fontColor)
  const host = make('div')
  const root = host.attachShadow({ mode: 'open' })
  // A sheet that a script has made is allowed on pages that forbid styles in their markup. Older browsers know none.
  if ('adoptedStyleSheets' in document) {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(style)
    root.adoptedStyleSheets = [sheet]
  } else root.append(make('style', {}, style))
  root.append(frame)
  document.body.append(host)
}

/** Number and name, and when to call: now, as long as somebody is there, or at one of the company's hours. */
function formFor({ now, days, texts }: OpenWidget): HTMLFormElement {
  const id = newId()
  const choice = (value: string, text: string, isChosen: boolean) => {
    const input = make('input', { type: 'radio', name: 'when', value })
    input.checked = isChosen
    return make('label', {}, input, make('span', {}, text))
  }
  const day = make(
    'select',
    { name: 'day', 'aria-label': texts.day },
    ...days.map(one => new Option(one.name, one.day)),
  )
  const hour = make('select', { name: 'hour', 'aria-label': texts.time })
  const showHours = () =>
    hour.replaceChildren(...(days.find(one => one.day === day.value)?.hours ?? []).map(one => new Option(one)))
  day.addEventListener('change', showHours)
  showHours()

  const time = make('div', { class: 'time' }, day, hour)
  const when = make('div', { class: 'when' })
  if (now && days.length > 0) when.append(choice('now', texts.now, true), choice('later', texts.later, false))
  const isNow = () => (when.hasChildNodes() ? !!when.querySelector('[value=now]:checked') : !!now)
  const showTime = () => {
    time.hidden = isNow()
  }
  when.addEventListener('change', showTime)
  showTime()

  const field = (name: string, text: string, type: string) =>
    make('input', {
      name,
      type,
      placeholder: text,
      'aria-label': text,
      autocomplete: type === 'tel' ? 'tel' : 'name',
      maxlength: '100',
    })
  const problem = make('p', { role: 'alert' })
  const button = make('button', { class: 'send' }, texts.askForCall)
  const number = field('number', texts.phone, 'tel')
  const form = make('form', { novalidate: '' }, when, time, field('name', texts.name, 'text'), number, problem, button)

  form.addEventListener('submit', async event => {
    event.preventDefault()
    button.disabled = true
    problem.textContent = ''
    const typed = Object.fromEntries(new FormData(form)) as Record<string, string>
    const { done, text, isNow: isCalled } = await send({ ...typed, id, now: isNow() ? 'yes' : '' }, texts.failed)
    button.disabled = false
    if (done) {
      const said = thanks(isCalled ? now : undefined, text)
      form.replaceWith(said)
      // The focus stays in the panel, so that Escape still closes it.
      return said.focus()
    }
    problem.textContent = text
    number.focus()
  })
  return form
}

/** The same id again is the same request: nobody is called twice because an answer got lost. */
async function send(request: Record<string, string>, failed: string): Promise<WidgetAnswer> {
  try {
    const answer = await fetch(addressOf('request'), { method: 'POST', body: asked(request) })
    return await answer.json()
  } catch {
    return { done: false, text: failed }
  }
}

function thanks(now: OpenWidget['now'], text: string): HTMLElement {
  const words = make('p', { role: 'status' }, now ? now.text : text)
  const said = make('div', { class: 'thanks', tabindex: '-1' }, words)
  if (!now) return said
  let left = now.seconds
  const clock = make('p', { class: 'clock', 'aria-hidden': 'true' }, `${left}`)
  const timer = setInterval(() => {
    clock.textContent = `${--left}`
    if (left > 0) return
    clearInterval(timer)
    clock.remove()
    words.textContent = text
  }, 1000)
  said.append(clock)
  return said
}

if (document.body) void show()
else document.addEventListener('DOMContentLoaded', () => void show())
