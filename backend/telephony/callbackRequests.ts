/*
 * Lets the people who answer call-backs list the requests, mark them as seen and say what came of
 * them. Those answers and the feed pass through `answering`, which throws before any record is
 * touched. Switching oneself online is checked by `responsibleForCallback` instead, because it
 * changes the tenant's settings and not a request. The feed takes either one request by its id or
 * a page, newest first, narrowed by the tests that `testOf` builds from the search.
 */
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import { Tenants } from 'backend/platform/kinds'
import { forbidden, type Me } from 'backend/platform/me'
import { hasTyped, numbersAt, wordsAt } from 'backend/record/texts'
import { callerOf } from 'backend/staged/reach'
import { hasPassed } from 'live/server/reads'
import { allOf, type Test } from 'live/server/tests'
import { canSeeCallbacks, responsibleForCallback } from 'model/accounts/userHelpers'
import { endOfDay, isToday } from 'model/platform/dates'
import { askedPage } from 'model/platform/pages'
import { phoneKey } from 'model/platform/phones'
import { withNumbersWhole } from 'model/platform/words'
import { type CallbackSearch, callbackMethods, callbackPublications } from 'model/telephony/callbackMethods'
import type { CallbackRecord } from 'model/telephony/calls'
import { askedKeys } from './callHistory'
import { Callbacks } from './kinds'

export const callbackAnswers = answers(callbackMethods, {
  'callback.seen'(me, ids): true {
    for (const id of ids) answering(me).change(Callbacks, id, { seen: true })
    return true
  },
  // Whoever says what came of it has seen it.
  'callback.status': (me, id, resolution) => answering(me).change(Callbacks, id, { resolution, seen: true }),
  'change.callbackSettingsOnline'(me, online) {
    // Only the row of the person who asks gets the new `online`. The other rows and settings are
    // copied as they were, since the whole `callbackSettings` value is written back.
    const { callbackSettings } = me.tenant
    if (!callbackSettings || !responsibleForCallback(me.user, me.tenant)) throw forbidden()
    const assigned = callbackSettings.assigned.map(one => (one.userId === me.id ? { ...one, online } : one))
    return me.change(Tenants, me.tenantId, { callbackSettings: { ...callbackSettings, assigned } })
  },
})

export const callbackFeeds = feeds(callbackPublications, {
  // With a `callId` the search, the page and `today` play no part.
  callbackHistory(me, { searchQuery, pageNum, limit, callId, today }) {
    const requests = callId
      ? atMostOne(answering(me).get(Callbacks, callId))
      : answering(me).page(
          Callbacks,
          { sort: newestFirst, only: testOf(me, searchQuery, today) },
          ...askedPage(pageNum, limit),
        )
    return {
      callbacks: requests.map(({ reminded, ...request }) => {
        // `reminded` and `leads` are taken out and do not reach the page. The caller's fields are
        // spread last, so they win over fields of the same name in the request.
        const { leads, ...caller } = callerOf(me, request.number)
        return { ...request, ...caller }
      }),
    }
  },
})

const newestFirst = { createdAt: -1 } as const

/**
 * Hands back the same `me`, so that the check stands in front of whatever is called on the result.
 */
function answering(me: Me): Me {
  if (!canSeeCallbacks(me.user, me.rights, me.tenant)) throw forbidden()
  return me
}

type Tests = (Test<CallbackRecord> | undefined)[]

/**
 * A criterion that was not given leaves `undefined` in the list, and a request has to pass the
 * tests that remain.
 */
function testOf(me: Me, search: CallbackSearch, today: boolean): Test<CallbackRecord> | undefined {
  const { number = '', name = '', createdAt, callDate, callTimeS, callTimeE, resolution, nonRead } = search
  const keys = askedKeys(me, search)
  // Tomorrow this is another list.
  if (today) hasPassed(endOfDay(Date.now()))
  // From "09:30" to "10:00" gives 570 and 600, both included: a call at 09:29 is minute 569 and
  // falls out. Midnight is 0, so the tests below compare with `undefined` and not by truth.
  const [start, end] = [minuteOf(callTimeS), minuteOf(callTimeE)]
  const tests: Tests = [
    hasTyped([numbersAt('number')], withNumbersWhole(number)),
    hasTyped([wordsAt('name')], name),
    createdAt && (request => isWithin(request.createdAt, createdAt)),
    callDate && (request => isWithin(request.callDate?.date, callDate)),
    start === undefined ? undefined : request => minutesOf(request) >= start,
    end === undefined ? undefined : request => minutesOf(request) <= end,
    resolution ? request => request.resolution === resolution : undefined,
    nonRead ? ({ seen }) => !seen : undefined,
    keys && (request => keys.includes(phoneKey(request.number))),
    // Made today, or for a call today.
    today ? request => isToday(request.createdAt) || isToday(request.callDate?.date) : undefined,
  ]
  return allOf(tests)
}

/**
 * Both ends are included, and an end that is not given is open. A request without the date never
 * matches, even when both ends are open.
 */
const isWithin = (date: Date | undefined, { $gte, $lte }: { $gte?: Date; $lte?: Date }) =>
  !!date && (!$gte || date >= $gte) && (!$lte || date <= $lte)

/** "09:30" as a minute of the day; nothing where no time was chosen. */
function minuteOf(time = ''): number | undefined {
  // Both parts are needed: "09" alone has no minute and counts as no time chosen.
  const [hour = '', minute = ''] = time.split(':')
  return hour && minute ? Number(hour) * 60 + Number(minute) : undefined
}

/** Nobody who wants to be called at once is found by a time. */
const minutesOf = ({ callDate }: CallbackRecord) => (callDate ? callDate.hour * 60 + callDate.minute : Number.NaN)
