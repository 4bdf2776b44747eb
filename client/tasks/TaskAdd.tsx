/*
 * Places the shared TaskForm in a card with the owner already fixed, so the form shows no picker
 * for the record, and hands its check for typed input to OpenEditor.
 */
import { OpenEditor } from 'client/record/card/openEditors'
import type { OwnerKind } from 'model/record/recordKinds'
import { cardAdd } from './names'
import styles from './TaskAdd.module.css'
import { TaskForm } from './TaskForm'

interface TaskAddProps {
  kind: OwnerKind
  id: string
}

/** Writes a task for the record of a card. */
export const TaskAdd = ({ kind, id }: TaskAddProps) => (
  <div className={styles.add}>
    <TaskForm owner={{ kind, id }} names={cardAdd} guard={isTyped => <OpenEditor isTyped={isTyped} />} />
  </div>
)
