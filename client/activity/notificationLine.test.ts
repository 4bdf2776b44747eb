/*
 * Checks where a notification leads and how it looks, both for records with a type and action and
 * for older ones that carry just a text key.
 */
import { IconBuilding, IconThumbUp } from '@tabler/icons-react'
import type { NotificationRecord } from 'model/activity/notifications'
import { notificationLink } from 'model/activity/notificationText'
import { expect, test } from 'vitest'
import { notificationLook } from './notificationLine'

/**
 * The defaults come first, so a case overrides what it names. The `main_link` of "id" is why the
 * expected paths end in "id".
 */
const told = (notification: Partial<NotificationRecord>) => ({
  _id: 'a',
  lng_key: 'x',
  main_link: 'id',
  read: false,
  createdAt: new Date(),
  ...notification,
})

// Columns are the name, the fields that matter and the path; undefined means no link.
test.each<[string, Partial<NotificationRecord>, string | undefined]>([
  ['a changed deal', { type: 'lead', action: 'edit', kind: 'deal' }, '/lead/id'],
  ['a deleted deal', { type: 'lead', action: 'del', kind: 'deal' }, undefined],
  ['a note that is gone, of a deal that is not', { type: 'note', action: 'del', kind: 'deal' }, '/lead/id'],
  ['a task, which has no card', { type: 'task', action: 'add', kind: 'task' }, undefined],
  ['an older one', { lng_key: 'actions.company.edit' }, '/company/id'],
  ['an older one of a deleted company', { lng_key: 'actions.company.del' }, undefined],
  ['a call', { lng_key: 'actions.callback.missed' }, '/callbackList?id=id'],
])('%s leads to %3$s', (_, notification, path) => expect(notificationLink(told(notification))).toBe(path))

test('an older notification looks as it always has', () => {
  // Without type and action, the look has to come from the parts of `lng_key`.
  expect(notificationLook(told({ lng_key: 'actions.company.edit' }))).toEqual({
    icon: IconBuilding,
    colour: 'bg-warning',
  })
  // Here the key is just "x", so type and action must decide.
  expect(notificationLook(told({ type: 'lead', action: 'lead_comp' }))).toEqual({
    icon: IconThumbUp,
    colour: 'bg-primary',
  })
})
