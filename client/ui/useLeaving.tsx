import { useState } from 'react'
import { LeaveDialog } from './ConfirmDialog'

/** For a dialog whose form goes when it is closed: typed text is not lost without a question, nor is anything else. */
export function useLeaving(isTyped: () => boolean, onClose: () => void, Question = LeaveDialog) {
  const [isAsking, setAsking] = useState(false)
  return {
    leave() {
      if (isTyped()) setAsking(true)
      else onClose()
    },
    /** Stands in the dialog. */
    question: <Question opened={isAsking} onClose={() => setAsking(false)} onConfirm={onClose} />,
  }
}
