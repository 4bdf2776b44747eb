import { Button, Radio } from '@mantine/core'
import { useDebouncedCallback } from '@mantine/hooks'
import { isDesktop } from 'client/platform/device'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { FilterForm } from 'client/record/search/FilterForm'
import { FilterState } from 'client/record/search/filterState'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { type FormEvent, useEffect, useRef, useState } from 'react'
import { type Asked, Results, type SearchedKind, searched } from './Results'
import styles from './SearchPage.module.css'

const kinds = Object.keys(searched) as SearchedKind[]
/** After the last change of the form; people type faster than this. */
const pause = 250

/** Looks through all records of one kind, again with each change of the form. */
export const SearchPage = observer(function SearchPage() {
  const offered = kinds.filter(kind => can(recordKinds[kind].module, 'show'))
  const [filter, setFilter] = useState(() => (offered.includes('contact') ? formFor('contact') : undefined))
  const [asked, setAsked] = useState<Asked>()
  const [isWaiting, setWaiting] = useState(false)
  /** On a phone, a long form would push what was found out of sight. */
  const [isFolded, setFolded] = useState(true)
  const searchSoon = useDebouncedCallback((filter: FilterState<SearchedKind>) => {
    setWaiting(false)
    setAsked({ criteria: filter.criteria(), page: 1 })
  }, pause)

  const fields = useRef<HTMLDivElement>(null)
  const results = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // A phone would open its keyboard over the page.
    if (isDesktop()) fields.current?.querySelector('input')?.focus()
  }, [])

  function choose(kind: SearchedKind) {
    searchSoon.cancel()
    setWaiting(false)
    setAsked(undefined)
    setFolded(true)
    setFilter(formFor(kind))
  }

  /** Each change searches by itself. On a phone, what was found lies under the keyboard, and further down. */
  function showResults(event: FormEvent) {
    event.preventDefault()
    if (!isDesktop() && document.activeElement instanceof HTMLElement) document.activeElement.blur()
    results.current?.scrollIntoView({ behavior: 'smooth' })
  }

  return (
    <Page form="board" title={t('menu.search')}>
      <div className={styles.columns}>
        <form className={styles.form} noValidate onSubmit={showResults}>
          <Radio.Group
            aria-label={t('menu.search')}
            value={filter?.kind ?? ''}
            onChange={kind => choose(kind as SearchedKind)}
          >
            <div className={styles.kinds}>
              {offered.map(kind => (
                <Radio
                  key={kind}
                  id={recordKinds[kind].customFields}
                  value={kind}
                  label={t(searched[kind].title)}
                  size="xs"
                />
              ))}
            </div>
          </Radio.Group>
          {filter && (
            <>
              <h2 className={styles.heading}>{t('search.param')}:</h2>
              <div ref={fields} className={styles.fields} data-folded={isFolded || undefined}>
                <FilterForm
                  key={filter.kind}
                  filter={filter}
                  onChange={() => {
                    setWaiting(true)
                    searchSoon(filter)
                  }}
                />
              </div>
              {isFolded && (
                <Button className={styles.more} variant="default" onClick={() => setFolded(false)}>
                  {t('search.moreFields')}
                </Button>
              )}
              <Button className={styles.show} type="submit" display={isFolded ? 'none' : undefined}>
                {t('search.showResults')}
              </Button>
            </>
          )}
        </form>
        <div ref={results} className={styles.results}>
          {filter && asked ? (
            <Results
              key={filter.kind}
              kind={filter.kind}
              asked={asked}
              isWaiting={isWaiting}
              onTurn={page => setAsked({ ...asked, page })}
            />
          ) : isWaiting ? (
            <SkeletonRows />
          ) : (
            <EmptyState text={t('melumat_yoxdur')} action={filter && t('search.invitation')} />
          )}
        </div>
      </div>
    </Page>
  )
})

const formFor = (kind: SearchedKind) => new FilterState<SearchedKind>(kind, 'page')
