import type { ReactNode } from 'react'
import styles from './EditableFields.module.css'

interface EditableFieldsProps {
  canEdit: boolean
  className?: string
  children: ReactNode
}

/** The fields of a card. Whoever may not change them reads values in their places. */
export const EditableFields = ({ canEdit, className = '', children }: EditableFieldsProps) => (
  <fieldset disabled={!canEdit} className={`${styles.fields} ${className}`}>
    {children}
  </fieldset>
)
