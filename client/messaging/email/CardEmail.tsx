/*
 * Shows the email form inside a card, once the addresses behind the record have loaded, and
 * skeleton rows until then. The draft is named after the record's id, so records do not share one.
 */
import { useSubscription } from 'client/platform/connection'
import { OpenEditor } from 'client/record/card/openEditors'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { OwnerKind } from 'model/record/recordKinds'
import styles from './CardEmail.module.css'
import { EmailForm } from './EmailForm'

/** Writes to the customer behind a record. */
export const CardEmail = observer(function CardEmail({ kind, id }: { kind: OwnerKind; id: string }) {
  const { ready, docs } = useSubscription('reach', kind, [id])
  // One entry per address: a customer with two emails gives two entries with the same _id.
  const known = docs.flatMap(({ _id, emails }) => emails.map(email => ({ _id, email })))
  return (
    <div className={styles.place}>
      {ready ? (
        <EmailForm
          known={known}
          kind={kind}
          draft={`email ${id}`}
          guard={isTyped => <OpenEditor isTyped={isTyped} />}
        />
      ) : (
        <SkeletonRows count={4} />
      )}
    </div>
  )
})
