import { addressOf } from 'backend/platform/addressOf'
import { Attempts } from 'backend/platform/attempts'
import type { Backend } from 'backend/platform/backend'
import { CompanyMe } from 'backend/platform/me'
import { namedText, textIn } from 'backend/platform/texts'
import { answerers, newCallback } from 'backend/telephony/callbacks'
import type { FastifyInstance } from 'fastify'
import { clockAt, isToday, showDate } from 'model/platform/dates'
import { isPhoneNumber, phoneKey } from 'model/platform/phones'
import { type LanguageCode, languageCodes } from 'model/platform/reference'
import { clean, validate } from 'model/platform/schema'
import type { CallbackSettings } from 'model/telephony/callbackSettings'
import { callNowTimers, widgetColours } from 'model/telephony/callbackSettings'
import { CallbackRecord } from 'model/telephony/calls'
import {
  canCallNow,
  chosenMoment,
  isPageUnder,
  type OpenWidget,
  openDays,
  type WidgetAnswer,
} from 'model/telephony/widget'

/** Of an address, as a whole office may have one, or for a number; but no machine asks without end. */
const lately = new Attempts(10)

/** Pages of other sites ask, with no login: whatever they may know goes to everybody. */
const forAnySite = { 'access-control-allow-origin': '*', 'cache-control': 'no-store' }

/** The call-back widget on the company's own site. Its script is one of the client's files. */
export async function serveCallbackWidget(http: FastifyInstance, { backend }: { backend: Backend }) {
  http.addContentTypeParser(
    'application/x-www-form-urlencoded',
    { parseAs: 'string', bodyLimit: 10_000 },
    (_request, body, done) => done(null, Object.fromEntries(new URLSearchParams(String(body)))),
  )
  http.addHook('onSend', async (_request, reply) => void reply.headers(forAnySite))

  http.get('/callback/widget', async ({ query }, reply) => {
    const found = widgetFor(backend, query)
    return found ? openWidget(found) : reply.code(404).send({ error: 'Not found' })
  })

  http.post('/callback/request', async ({ body, raw }, reply) => {
    const found = widgetFor(backend, body)
    if (!found) return reply.code(404).send({ error: 'Not found' })
    const say = (code: number, name: string, isNow?: boolean) => {
      const text = textIn(found.language)(`publicCallback.${name}`)
      return reply.code(code).send({ done: code === 200, text, isNow } satisfies WidgetAnswer)
    }
    const asked = body as Asked
    const address = addressOf(raw)
    if (!isPhoneNumber(asked.number ?? '')) return say(422, 'wrongPhone')
    const request = requestIn(found, asked, address)
    if (!request) return say(422, 'failed')

    const counted = [address, `${found.tenant} ${phoneKey(request.number)}`]
    if (counted.some(name => lately.exceeded(name))) return say(429, 'tooMany')
    for (const name of counted) lately.add(name)
    const me = new CompanyMe(backend, found.tenant)
    me.transaction(() => newCallback(me, request))
    // Everybody may have left since the page was opened.
    return say(200, 'thanks', request.now && canCallNow(found.settings))
  })
}

/** What the widget says of itself, and of what somebody wants. */
type Asked = Partial<Record<'widget' | 'page' | 'language' | 'id' | 'number' | 'name' | 'now' | 'day' | 'hour', string>>

interface Found {
  tenant: string
  settings: CallbackSettings
  language: LanguageCode
}

/** Only while it is switched on, and on the pages that it was made for. */
function widgetFor(backend: Backend, asked: unknown): Found | undefined {
  const { widget, page = '', language } = (asked ?? {}) as Asked
  for (const tenant of backend.tenants) {
    const me = new CompanyMe(backend, tenant)
    const settings = me.tenant.callbackSettings
    if (!settings?.active || settings.widgetId !== widget || !isPageUnder(page, settings.pageUrls)) continue
    return {
      tenant,
      settings: { ...settings, assigned: answerers(me) },
      language: languageCodes.find(code => code === language) ?? 'az',
    }
  }
}

const words = ['askForCall', 'close', 'day', 'later', 'name', 'now', 'phone', 'time', 'thanks', 'failed'] as const

async function openWidget({ settings, language }: Found): Promise<OpenWidget> {
  const text = textIn(language)
  const {
    widgetHeader,
    widgetPosition: position = 'call_bottom_right',
    callNowTimer: seconds = callNowTimers[0],
  } = settings
  const texts = Object.fromEntries(words.map(word => [word, text(`publicCallback.${word}`)])) as OpenWidget['texts']
  return {
    title: widgetHeader?.[language] || texts.askForCall,
    mainColor: settings.mainColor ?? widgetColours.main,
    fontColor: settings.fontColor ?? widgetColours.font,
    position,
    now: canCallNow(settings)
      ? { seconds, text: await namedText(language, 'publicCallback.waitForCall', { count: seconds }) }
      : undefined,
    days: openDays(settings).map(({ day, date, hours }) => ({
      day,
      hours,
      name: isToday(date) ? text('today') : showDate(date, 'D MMMM', language),
    })),
    texts,
  }
}

/** Nothing where the hour has passed since he opened the page. A call at once is taken also when everybody has just left. */
function requestIn({ settings }: Found, asked: Asked, userIp: string): CallbackRecord | undefined {
  const { id, number, name, now, day = '', hour = '', page } = asked
  const date = now ? undefined : chosenMoment(settings, day, hour)
  if (!now && !date) return undefined
  const callDate = date && { date, hour: clockAt(date).hour(), minute: clockAt(date).minute() }
  const request = clean(CallbackRecord, { _id: id, number, name, now: !!now, callDate, location: page, userIp })
  return validate(CallbackRecord, request).length === 0 ? request : undefined
}
