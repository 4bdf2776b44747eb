/*
 * Declares the controls for searching callback requests, by number, name, day and time of the
 * call, day of creation, outcome, customer and whether they were read.
 */
import { customerControls } from 'client/record/search/commonControls'
import { type Control, choice, days, text, tick, times } from 'client/record/search/controls'
import { callbackResolutions } from 'model/platform/codes'

/**
 * The outcomes come from the same codes that Resolution offers, so whatever can be noted can be
 * searched for.
 */
export const callbackSearch: readonly Control[] = [
  text('number', 'number', 'number'),
  text('name', 'name', 'name'),
  days('callDate', 'callDate', 'callDate', { names: ['callDateS', 'callDateE'] }),
  times('callTime', 'callTime', 'callTime', { names: ['callTimeS', 'callTimeE'] }),
  days('createdAt', 'createdAtCallHistory', 'contact.createdAt', { names: ['callHCreatedAtS', 'callHCreatedAtE'] }),
  choice('resolution', 'resolutionStatus', 'callStatus', {
    prompt: ['', 'chooseOne'],
    entries: callbackResolutions.map(value => [value, value]),
  }),
  ...customerControls,
  tick('nonRead', 'nonReadCall', 'nonReadRequests'),
]
