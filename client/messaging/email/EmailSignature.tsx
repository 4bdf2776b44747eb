/*
 * Lets a person edit the signature under his mails. What is typed lies over the stored signature
 * until it is saved or cancelled, and leaving is guarded for just that time.
 */
import { Button } from '@mantine/core'
import { currentUser } from 'client/platform/account'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { RichText } from 'client/ui/RichText'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import styles from './EmailSignature.module.css'
import { signatureOf } from './signature'

/** The person's own. Without a word it is the usual one again. */
export const EmailSignature = observer(function EmailSignature() {
  const { busy, save } = useSave()
  // Undefined means untouched. An emptied field is '' and counts as typed, so the stored signature
  // does not jump back into it.
  const [typed, setTyped] = useState<string>()
  const text = typed ?? signatureOf(currentUser()!)
  return (
    <Page title={t('configureSign')}>
      <LeaveGuard isTyped={() => typed !== undefined} />
      <div className={`mail_sign ${styles.signature}`}>
        <RichText value={text} onChange={setTyped} label={t('emailSign')} />
        <div className={styles.buttons}>
          <SaveButton
            id="editSign"
            busy={busy}
            onClick={() =>
              save('edit.emailSign', [text], {
                done: 'editedSuccessfully',
                // Typing may go on during the save. If 'A' was sent and the field now holds 'AB',
                // 'AB' stays and is still guarded.
                after: () => setTyped(now => (now === text ? undefined : now)),
              })
            }
          >
            {t('save')}
          </SaveButton>
          <Button variant="default" className="editEmailSignClose" disabled={busy} onClick={() => setTyped(undefined)}>
            {t('cancel')}
          </Button>
        </div>
      </div>
    </Page>
  )
})
