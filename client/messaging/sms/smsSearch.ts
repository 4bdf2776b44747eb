/*
 * Lists the controls by which the sent SMS are searched; SmsBox opens its search with them. The
 * order here is the order of the array, with the shared customer controls after the number.
 */
import { customerControls } from 'client/record/search/commonControls'
import { type Control, choice, days, text } from 'client/record/search/controls'

export const smsSearch: readonly Control[] = [
  text('number', 'number', 'number'),
  ...customerControls,
  text('text', 'messageText', 'message'),
  days('createdAt', 'sentAt', 'sentAt', { names: ['callHCreatedAtS', 'callHCreatedAtE'] }),
  choice('smsStatus', 'smsStatus', 'smsStatus', {
    prompt: ['', 'smsStatus'],
    entries: [
      ['1', 'sentSuccess'],
      ['0', 'failed'],
    ],
  }),
  choice('userId', 'userId', 'user', { from: 'people', prompt: ['', 'chooseUser'] }),
]
