/*
 * Offers the buttons that end an open deal or project, and for a closed one shows the outcome with
 * a button to reopen it. Ending takes two steps: ask checks that the record may go on and sets
 * asks, which opens WonDialog or FailDialog, and these do the rest. Reopening is saved directly
 * from here. What is shown follows record.status, so after a change the buttons swap as soon as
 * the record has it.
 */
import { Button } from '@mantine/core'
import { IconCheck, IconCircleCheck, IconCircleX, IconRefresh, IconX } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { useWidth } from 'client/platform/device'
import { canEdit, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { SaveButton } from 'client/ui/SaveButton'
import { useMeant } from 'client/ui/useMeant'
import { observer } from 'mobx-react-lite'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { useState } from 'react'
import { FailDialog } from './FailDialog'
import { canGoOn, isOpen, type StagedRecord, stagedFacts } from './facts'
import styles from './StatusActions.module.css'
import { WonDialog } from './WonDialog'

interface StatusActionsProps {
  kind: StagedKind
  record: StagedRecord
}

/** A phone has room for one word. */
const outcomes = {
  won: { text: 'lead.ugurla_yetirilmis', word: 'lead.status_ugurlu' },
  failed: { text: 'lead.ugursuz_yetirilmis', word: 'lead.status_ugursuz' },
} as const

/** Ends an open deal or project; of a closed one they say how it ended, and open it again. */
export const StatusActions = observer(function StatusActions({ kind, record }: StatusActionsProps) {
  const { module } = recordKinds[kind]
  const { methods, texts, ids } = stagedFacts[kind]
  const { busy, save } = useSave()
  // Asked at the moment of the click, before a dialog opens or a reopening is saved; where it says
  // no, the click does nothing.
  const isMeant = useMeant(record.status)
  // One value for both dialogs, so at most one is open at a time; undefined means neither.
  const [asks, setAsks] = useState<'won' | 'failed'>()
  const isPhone = useWidth() === 'narrow'
  const mayEnd = canEdit(module, 'status')
  // Seeing and editing are separate rights: who may only see gets the badge of a closed record but
  // no buttons.
  if (!canSee(module, 'status')) return null
  // A project that has to be started first gets buttons that look disabled but are not truly so. A
  // real disabled attribute would swallow the click, and ask could not show its alert.
  const waits = canGoOn(kind, record)
    ? { 'data-fills': true }
    : { 'data-disabled': true, 'aria-disabled': true, title: t('project_must_be_started') }
  // Returns the click handler for one outcome. The check runs again on the click, since the look
  // of the button does not hold a click back.
  const ask = (outcome: 'won' | 'failed') => () => {
    if (!isMeant()) return
    if (canGoOn(kind, record)) setAsks(outcome)
    // A phone has no tooltip that says why.
    else showAlert('danger', t('project_must_be_started'))
  }
  // The separator is left out when nothing would follow it, which is the case for an open record
  // whose status may not be edited. Reopening sends the outcome that was on the screen along with
  // the id: true for won, false for failed.
  return (
    <>
      {(mayEnd || !isOpen(record)) && <span className={styles.separator} />}
      {isOpen(record) ? (
        mayEnd && (
          <>
            <Button
              variant="default"
              className={styles.second}
              leftSection={<IconX />}
              title={t('lead.ugursuz')}
              {...waits}
              onClick={ask('failed')}
            >
              {t('lead.ugursuz')}
            </Button>
            <Button
              className={`${ids.complete} ${styles.first}`}
              leftSection={<IconCheck />}
              title={t('lead.ugurla')}
              {...waits}
              onClick={ask('won')}
            >
              {t('lead.ugurla')}
            </Button>
          </>
        )
      ) : (
        <>
          <span className={`badge_lead ${styles.badge} ${styles.first}`} data-won={record.status} data-fills>
            {record.status ? <IconCircleCheck /> : <IconCircleX />}
            {t(outcomes[record.status ? 'won' : 'failed'][isPhone ? 'word' : 'text'])}
          </span>
          {mayEnd && (
            <SaveButton
              variant="default"
              className={`${ids.reopen} ${styles.second}`}
              leftSection={<IconRefresh />}
              title={t('lead.geri_qaytar')}
              data-fills
              busy={busy}
              onClick={() => isMeant() && save(methods.reopen, [record._id, !!record.status], { done: texts.reopened })}
            >
              {t('lead.geri_qaytar')}
            </SaveButton>
          )}
        </>
      )}
      {/* They stay when a colleague is faster: nobody loses what he has typed. */}
      <WonDialog kind={kind} record={record} opened={asks === 'won'} onClose={() => setAsks(undefined)} />
      <FailDialog kind={kind} record={record} opened={asks === 'failed'} onClose={() => setAsks(undefined)} />
    </>
  )
})
