/*
 * Shows the search form beside its results and joins both through one PageSearch. A change of the
 * form marks the search as waiting and starts it after a pause; start() then sets new criteria,
 * which Results subscribes to. Choosing another kind replaces the filter and drops what was found.
 * The scroll position is kept in the PageSearch too, so that a step back can restore it.
 */
import { Button } from '@mantine/core'
import { useDebouncedCallback } from '@mantine/hooks'
import { isDesktop } from 'client/platform/device'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { FilterForm } from 'client/record/search/FilterForm'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { Segments } from 'client/ui/Segments'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { type FormEvent, type UIEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useNavigationType } from 'react-router'
import { openPageSearch } from './pageSearch'
import { Results } from './Results'
import styles from './SearchPage.module.css'
import { type SearchedKind, searched } from './searchedKinds'

/**
 * The order of the keys in searched is the order of the choices on the page.
 */
const kinds = Object.keys(searched) as SearchedKind[]
/** So long after the last change of the form it searches; people type faster than this. */
const pause = 250

/** Looks through all records of one kind, again with each change of the form. */
export const SearchPage = observer(function SearchPage() {
  // The first page of a visit also counts as POP, but then no earlier search exists and a new one
  // is made.
  const isStepBack = useNavigationType() === 'POP'
  const [search] = useState(() => openPageSearch(isStepBack))
  const { filter, criteria, isWaiting, isFolded } = search
  // A change made less than 250 ms before leaving still starts its search, so a step back finds
  // criteria that fit the form.
  const searchSoon = useDebouncedCallback(() => search.start(), { delay: pause, flushOnUnmount: true })

  const fields = useRef<HTMLDivElement>(null)
  const columns = useRef<HTMLDivElement>(null)
  const results = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // A phone would open its keyboard over the page.
    if (isDesktop()) fields.current?.querySelector('input')?.focus({ preventScroll: true })
  }, [])

  function choose(kind: SearchedKind) {
    // A timer left over from the old form would call start() on the new filter, and so search with
    // a form that nobody has filled in.
    searchSoon.cancel()
    search.choose(kind)
  }

  /** Each change searches by itself. On a phone, what was found lies under the keyboard, and further down. */
  function showResults(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault()
    if (!isDesktop() && document.activeElement instanceof HTMLElement) document.activeElement.blur()
    results.current?.scrollIntoView({ behavior: 'smooth' })
  }

  // What was found scrolls beside the form, and on a phone together with it.
  const keepPlace = ({ currentTarget }: UIEvent) => {
    // This field is not observable, so scrolling renders nothing again.
    search.scrollTop = currentTarget.scrollTop
  }
  useLayoutEffect(() => {
    // Runs before the browser paints, so the page does not jump. Both get the value because only
    // one of them scrolls in a given layout, and the other stays at 0.
    for (const { current } of [columns, results]) current!.scrollTop = search.scrollTop
  }, [])

  return (
    <Page form="board" title={t('menu.search')}>
      <div ref={columns} className={styles.columns} onScroll={keepPlace}>
        <form className={styles.form} noValidate onSubmit={showResults}>
          <Segments<string>
            className={styles.kinds}
            label={t('menu.search')}
            value={filter?.kind ?? ''}
            onChange={kind => choose(kind as SearchedKind)}
            options={kinds
              .filter(kind => can(recordKinds[kind].module, 'show'))
              .map(kind => ({ value: kind, id: recordKinds[kind].customFields, label: t(searched[kind].title) }))}
          />
          {filter && (
            <>
              <h2 className={styles.heading}>{t('search.param')}:</h2>
              <div ref={fields} className={styles.fields} data-folded={isFolded || undefined}>
                <FilterForm
                  key={filter.kind}
                  filter={filter}
                  onChange={() => {
                    // Shows at once that the results are out of date; the search itself comes
                    // after the pause, and start() clears the mark.
                    search.wait()
                    searchSoon()
                  }}
                />
              </div>
              {isFolded && (
                <Button className={styles.more} variant="default" onClick={() => search.unfold()}>
                  {t('search.moreFields')}
                </Button>
              )}
              <Button className={styles.show} type="submit" display={isFolded ? 'none' : undefined}>
                {t('search.showResults')}
              </Button>
            </>
          )}
        </form>
        <div ref={results} className={styles.results} onScroll={keepPlace}>
          {filter && criteria ? (
            <Results key={filter.kind} kind={filter.form.kind} criteria={criteria} search={search} />
          ) : isWaiting ? (
            <SkeletonRows />
          ) : (
            <EmptyState text={t(filter ? 'search.invitation' : 'melumat_yoxdur')} />
          )}
        </div>
      </div>
    </Page>
  )
})
