/*
 * Lists the web forms as cards, with a button that leads to the page for adding one. The cards
 * appear once both the forms and the deal pipelines are ready. Which card shows its link is kept
 * here and not in the cards, so opening one closes the other.
 */
import { Button } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { usePipelines } from 'client/record/pipelines'
import { EmptyState } from 'client/ui/EmptyState'
import { Loading } from 'client/ui/Loading'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { Link } from 'react-router'
import { WebFormCard } from './WebFormCard'
import styles from './WebForms.module.css'

/** The forms that visitors of the company's site fill in, and what they have brought. */
export const WebForms = observer(function WebForms() {
  const { ready, docs } = useSubscription('webForms')
  // Only its ready flag is read here, to hold the cards back until the pipelines are there.
  const pipelines = usePipelines('deal')
  /** Only one shows where it stands. */
  const [linkOf, setLinkOf] = useState<string>()
  // Makes the same link in two looks: filled beside the title, and plain inside the empty state.
  const add = (variant: 'filled' | 'default') => (
    <Button component={Link} to="/formadd" variant={variant} leftSection={<IconPlus />}>
      {t('contact.contactAdd')}
    </Button>
  )
  return (
    <Page title={t('settings.webforms')} actions={add('filled')}>
      {!ready || !pipelines.ready ? (
        <Loading />
      ) : (
        <>
          {docs.length === 0 && <EmptyState text={t('noEntries')} action={add('default')} />}
          <ul className={styles.cards}>
            {docs.map(form => (
              <WebFormCard
                key={form._id}
                form={form}
                showsLink={linkOf === form._id}
                onShowLink={isWanted => setLinkOf(isWanted ? form._id : undefined)}
              />
            ))}
          </ul>
          <p className={styles.help}>{t('webFormHelpBlock')}</p>
        </>
      )}
    </Page>
  )
})
