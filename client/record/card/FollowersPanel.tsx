/*
 * Lists the followers of a record with portrait and name, each linked to a profile where there is
 * one. The ids come from the record, and the people behind them are looked up in `Users`.
 */
import { Users } from 'client/platform/collections'
import { canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { personName } from 'client/record/names'
import { Portrait, profileOf } from 'client/record/people'
import { Panel } from 'client/ui/Panel'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { Link } from 'react-router'
import type { OpenCard } from './cardSpec'
import styles from './FollowersPanel.module.css'

/** Who hears of what happens to the record. People who have left the company are not named. */
export const FollowersPanel = observer(function FollowersPanel({ card: { facts, record } }: { card: OpenCard }) {
  const { followers = [] } = record
  // Without the right to see followers the whole panel is absent, rather than saying that there
  // are none.
  if (!canSee(recordKinds[facts.kind].module, 'followers')) return null
  return (
    <Panel title={t('contact.followH1')}>
      {followers.length === 0 ? (
        t(facts.texts.noFollowers)
      ) : (
        <ul className={styles.people}>
          {followers
            .filter(id => Users.get(id))
            .map(id => {
              // May be missing; the person is then shown in the same way, but without a link.
              const profile = profileOf(id)
              const person = <PersonLine id={id} />
              return (
                <li key={id}>
                  {profile ? (
                    <Link to={profile} className={styles.link}>
                      {person}
                    </Link>
                  ) : (
                    person
                  )}
                </li>
              )
            })}
        </ul>
      )}
    </Panel>
  )
})

/**
 * The name is worked out once and serves both the portrait and the text beside it.
 */
export const PersonLine = observer(function PersonLine({ id }: { id: string }) {
  const name = personName(id)
  return (
    <span className={styles.person}>
      <Portrait id={id} name={name} />
      <span className={styles.name}>{name}</span>
    </span>
  )
})
