/*
 * Defines the kind for stored tasks, with a key for unfollowed repeating ones.
 */
import { kind } from 'backend/platform/kinds'
import type { TaskRecord } from 'model/tasks/tasks'

export const Tasks = kind<TaskRecord>('tasks', {
  guarded: 'withOwner',
  module: 'tasks',
  keys: { awaitsNext: ({ recurring, isFollowed }) => [recurring && !isFollowed] },
})
