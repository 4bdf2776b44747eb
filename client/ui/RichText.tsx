import { lazy } from 'client/platform/lazy'
import type { ReactNode, RefObject } from 'react'
import { SkeletonRows } from './SkeletonRows'

export interface RichTextActions {
  /** Puts it where the cursor is, as plain text. */
  insert(text: string): void
}

export interface RichTextProps {
  /** HTML; empty as long as there is not a word. Pictures are left out, also of what is pasted. */
  value: string
  onChange(html: string): void
  label: string
  id?: string
  error?: ReactNode
  readOnly?: boolean
  autoFocus?: boolean
  /** A click into the empty space below the text leads to its start: the signature stands there already. */
  startsAbove?: boolean
  /** What others can do with the editor once it stands. */
  actions?: RefObject<RichTextActions | null>
}

const Editor = lazy(() => import('./richText/Editor'), 'Editor')

/** Writes mails, their templates and signatures. */
export const RichText = (props: RichTextProps) => <Editor {...props} waiting={<SkeletonRows />} />
