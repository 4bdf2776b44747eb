/*
 * Gives each task type its icon and its translated word. The icons are typed as a full Record, so
 * a new type without one does not compile.
 */
import {
  type Icon,
  IconBolt,
  IconClock,
  IconDots,
  IconMail,
  IconPhone,
  IconToolsKitchen2,
  IconUsers,
} from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { type TaskType, taskProps } from 'model/platform/codes'

export const taskIcons: Record<TaskType, Icon> = {
  topic: IconClock,
  call: IconPhone,
  meet: IconUsers,
  email: IconMail,
  urgent: IconBolt,
  lunch: IconToolsKitchen2,
  other: IconDots,
}

export const taskTypeName = (type: TaskType) => t(taskProps[type].text)
