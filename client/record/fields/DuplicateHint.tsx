import { Button, Popover, VisuallyHidden } from '@mantine/core'
import { IconExternalLink, IconMail, IconPhone } from '@tabler/icons-react'
import { useWidth } from 'client/platform/device'
import { t } from 'client/platform/texts'
import { Ellipsis } from 'client/ui/Ellipsis'
import { takesEscape } from 'client/ui/escape'
import { observer } from 'mobx-react-lite'
import { type CustomerKind, nameOf, recordKinds } from 'model/record/recordKinds'
import { type ReactNode, useState } from 'react'
import styles from './DuplicateHint.module.css'
import { type Reach, type SimilarRecord, useNameHint, useValueHint } from './duplicates'

interface HintProps {
  kind: CustomerKind
  /** What stands in the field. */
  typed: string
  /** Leaves what stands below the field within reach. */
  isBeside?: boolean
  /** The field. */
  children: ReactNode
}

/** Around the field for a name: tells which records are called alike. */
export const NameHint = observer(function NameHint({ typed, exceptId, ...hint }: HintProps & { exceptId?: string }) {
  return <DuplicateHint id="popover_name" {...hint} items={useNameHint(hint.kind, typed, exceptId)} />
})

/** Around the field for a number or an address: tells whose it may be. */
export const ReachHint = observer(function ReachHint({ typed, reach, ...hint }: HintProps & { reach: Reach }) {
  return <DuplicateHint className="popover_phone" {...hint} {...useValueHint(hint.kind, reach, typed)} />
})

interface DuplicateHintProps extends Omit<HintProps, 'typed'> {
  items: SimilarRecord[]
  /** There is one that the person does not see. */
  isOfHidden?: boolean
  id?: string
  className?: string
}

/** Lists records that are there already. It only tells: nothing in the form changes, and it stops no save. */
function DuplicateHint({
  kind,
  items,
  isOfHidden,
  id,
  className = '',
  isBeside = false,
  children,
}: DuplicateHintProps) {
  // Of the field and the hint as one, so that a press on a link does not take the hint away.
  const [hasFocus, setFocus] = useState(false)
  const width = useWidth()
  const found = isOfHidden ? 'hidden' : items.map(({ _id }) => _id).join()
  const names = isOfHidden ? t('telephony.knownCustomer') : items.map(item => nameOf(kind, item)).join(', ')
  const [closedAt, setClosedAt] = useState<string>()
  // Somebody who has looked at the people found so far may still not know the next ones; companies are told once.
  const isNews = kind === 'contact' ? found !== closedAt : found === ''
  if (closedAt !== undefined && isNews) setClosedAt(undefined)

  const close = () => setClosedAt(found)
  const opened = hasFocus && found !== '' && closedAt === undefined
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only listens to what its field and its links do
    <div
      {...takesEscape(opened)}
      onFocus={() => setFocus(true)}
      onBlur={({ currentTarget, relatedTarget }) => setFocus(currentTarget.contains(relatedTarget))}
      onKeyDown={event => {
        if (event.key !== 'Escape' || !opened) return
        event.stopPropagation()
        close()
      }}
    >
      <VisuallyHidden role="status">{opened && `${t('mumkunDublikat')}: ${names}`}</VisuallyHidden>
      <Popover
        opened={opened}
        onDismiss={close}
        withinPortal={false}
        withRoles={false}
        position={isBeside && width !== 'narrow' ? 'right-start' : 'bottom-start'}
        middlewares={{ flip: { fallbackPlacements: ['bottom-start', 'top-start'] }, shift: true }}
        offset={4}
        width={320}
      >
        {/* Before the field, so that Tab goes on to the next one and not through the list. */}
        <Popover.Dropdown
          id={id}
          className={`${styles.hint} popover ${className}`}
          role="group"
          aria-label={t('mumkunDublikat')}
          // The field keeps the focus.
          onMouseDown={event => event.preventDefault()}
        >
          <p className={styles.title}>{t('mumkunDublikat')}</p>
          <ul className={styles.list}>
            {items.map(item => (
              <SimilarLine key={item._id} kind={kind} item={item} />
            ))}
            {isOfHidden && <li className={styles.line}>{t('telephony.knownCustomer')}</li>}
          </ul>
          <Button variant="subtle" size="xs" px={8} className="close_popover" onClick={close}>
            {t('close')}
          </Button>
        </Popover.Dropdown>
        <Popover.Target>
          <div>{children}</div>
        </Popover.Target>
      </Popover>
    </div>
  )
}

function SimilarLine({ kind, item }: { kind: CustomerKind; item: SimilarRecord }) {
  const { _id, phones = [], emails = [] } = item
  const newTab = { href: recordKinds[kind].path + _id, target: '_blank', rel: 'noopener' }
  return (
    <li className={styles.line}>
      <a {...newTab} className={styles.name}>
        {nameOf(kind, item)}
      </a>
      <a {...newTab} tabIndex={-1} className={styles.open} title={t('openInNewTab')}>
        <IconExternalLink aria-label={t('openInNewTab')} />
      </a>
      <span className={styles.reach}>
        {phones[0] && (
          <Ellipsis>
            <IconPhone size={14} aria-hidden />
            {phones[0].number}
          </Ellipsis>
        )}
        {emails[0] && (
          <Ellipsis>
            <IconMail size={14} aria-hidden />
            {emails[0].value}
          </Ellipsis>
        )}
      </span>
    </li>
  )
}
