/*
 * Shows the record that a task belongs to as an icon and a link, whose address is the path of the
 * record's kind followed by its id.
 */
import { type Icon, IconBriefcase, IconBuilding, IconFolder, IconUser } from '@tabler/icons-react'
import { plainLink } from 'client/record/list/cells'
import { type Owned, ownersOf } from 'model/activity/notes'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import styles from './TaskTarget.module.css'

/**
 * Typed by OwnerKind, so a new kind does not compile until it has an icon.
 */
const icons: Record<OwnerKind, Icon> = {
  contact: IconUser,
  company: IconBuilding,
  deal: IconBriefcase,
  project: IconFolder,
}

/** The record that a task belongs to; nothing where the person may not see it. */
export function TaskTarget({ task }: { task: Owned & { teyinati?: string } }) {
  // Only the first owner counts, even if ownersOf finds several.
  const [target] = ownersOf(task)
  if (!target || !task.teyinati) return null
  const Icon = icons[target.kind]
  return (
    <span className={styles.target}>
      <Icon aria-hidden />
      {plainLink(recordKinds[target.kind].path + target.id, task.teyinati)}
    </span>
  )
}
