/*
 * Draws a searchable page of rows with numbers, which can be ticked, marked as read, opened one by
 * one or attached to a record. The search object holds the page, the selection and the criteria,
 * so turning pages and unticking go through it and not through state of this component. The rows
 * and the callbacks come from the parent, which does the actual marking. Two openings are kept
 * side by side, one for the row and one for attaching its number. useLedSearch makes a search that
 * can begin at a single linked row.
 */
import { Button } from '@mantine/core'
import { IconEye } from '@tabler/icons-react'
import { useWidth } from 'client/platform/device'
import { go, route } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { asItIsNow, useOpened } from 'client/record/entries/useOpened'
import { type ListColumn, type ListRows, ListTable } from 'client/record/list/ListTable'
import { type ListSearch, openListSearch } from 'client/record/list/listSearch'
import { NothingCame, type NothingCameProps } from 'client/record/list/NothingCame'
import { PageSteps } from 'client/record/list/PageSteps'
import type { PhoneItem } from 'client/record/list/PhoneList'
import { SelectionBar } from 'client/record/list/SelectionBar'
import { tickedOf } from 'client/record/list/selection'
import type { Searched } from 'client/record/search/controls'
import { SearchTool } from 'client/record/search/SearchTool'
import type { Attach, Attached, NumberRow } from 'client/staged/customers/customerColumns'
import { Page } from 'client/ui/Page'
import { reaction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { shownPage } from 'model/platform/pages'
import { Call_History_Limit } from 'model/telephony/callHistory'
import { type ReactNode, useEffect, useState } from 'react'
import { useNavigationType } from 'react-router'
import { AttachNumber } from './AttachNumber'
import { NumberDialog } from './NumberDialog'
import styles from './NumberListPage.module.css'
import { tickColumn } from './numberCells'

/**
 * What the list looks for. A notification leads to one row by its id, which stands in the address under `name` until
 * somebody searches.
 */
export function useLedSearch(controls: Searched, name: string) {
  // React Router also reports POP for the first load of a page, not just for steps back and
  // forward.
  const isStepBack = useNavigationType() === 'POP'
  const linked = route.query.get(name) ?? undefined
  // Opened once per mount: later changes of the address or of the controls do not make a new
  // search, and isLed keeps to the address of the first render.
  const [search] = useState(() => openListSearch(controls, isStepBack, { isLed: !!linked }))
  // A reaction does not run at the start, so the linked id survives until the criteria or the
  // resets change for the first time. Then the address loses its whole query, and replacing the
  // entry keeps a step back from returning to the link. The effect hands back the disposer, which
  // ends the reaction on unmount.
  useEffect(
    () =>
      reaction(
        () => [search.criteria, search.resets],
        () => route.query.has(name) && go(route.path, { replace: true }),
      ),
    [],
  )
  // The search stays the same object, while linked is read from the address at each render and is
  // undefined once the query is gone.
  return { search, linked }
}

interface NumberListProps<Row extends NumberRow> extends Pick<NothingCameProps, 'missing' | 'nothing'> {
  title: string
  search: ListSearch
  /** One more than the page has, where there are more. */
  rows: ListRows<Row>
  /**
   * A function, because the cells need attach, which exists only inside the page. The table and
   * the dialog both call it and so show the same columns.
   */
  columns(attach: Attach): ListColumn<Row>[]
  /**
   * Decides three things: the class of the row, its mark on a phone, and whether the dialog offers
   * to mark it as read.
   */
  isNew(row: Row): boolean
  /** By what outside scripts know the row, besides whether somebody has seen it. */
  idOf?(row: Row): string
  /**
   * Spread last into the item, so whatever it sets wins over the isNew and open of the page.
   */
  phoneItem(row: Row): PhoneItem
  /** They stand beside the title; on a phone below it. */
  actions: ReactNode
  tools?: ReactNode
  /** What is wrong, above the rows. */
  notice?: ReactNode
  /**
   * Gets the ticked ids from the bar, or a list of one from the dialog.
   */
  onRead(ids: string[]): void
  /** Marks all that were found. */
  onReadAll?(): void
}

/** Calls, or visitors who want one: rows with a number, which people work through together. */
export const NumberListPage = observer(function NumberListPage<Row extends NumberRow>(props: NumberListProps<Row>) {
  const { title, search, rows, columns, isNew, idOf, phoneItem, actions, tools, notice, missing, nothing } = props
  const { onRead, onReadAll } = props
  const { selection, page } = search
  const { opened, open } = useOpened<Row>()
  // Kept apart from the opened row: the row's dialog hides while a number is being attached and
  // comes back afterwards, as its own opening was not touched. The opening also serves as the key,
  // so each new one starts with a fresh form.
  const { opened: attached, open: openAttached } = useOpened<Attached>()
  const attach = (number: Attached) => openAttached('edit', number)
  // A narrow screen has no selection bar; there a row is marked as read through its dialog.
  const isPhone = useWidth() === 'narrow'
  const { ready, isChanging, error, keepStill } = rows
  // All that follows uses these rows and not rows.docs, so the extra one that only tells of a next
  // page is neither shown, ticked nor opened.
  const { rows: docs, hasNext } = shownPage(rows.docs, Call_History_Limit)
  const openRow = opened?.entry && asItIsNow(opened.entry, docs)
  const ticked = tickedOf(docs, selection)
  // The marking is started first and the ticks are cleared right after it, without waiting for an
  // answer.
  const read = (mark: () => void) => {
    mark()
    search.untick()
  }
  return (
    <Page
      form="table"
      className={styles.page}
      title={title}
      actions={!isPhone && actions}
      tools={
        <>
          {tools}
          <SearchTool search={search} formId="searchCalls" />
        </>
      }
      foot={<PageSteps page={page} hasNext={hasNext} onTurn={next => search.turnTo(next)} />}
    >
      {isPhone && actions}
      {notice}
      {!isPhone && (
        <SelectionBar count={ticked.length} onClear={() => search.untick()}>
          <Button
            id="readMissedCall"
            variant="subtle"
            leftSection={<IconEye />}
            onClick={() => read(() => onRead(ticked))}
          >
            {t('email.oxunmus')}
          </Button>
          {onReadAll && search.isNarrowed && (
            <Button id="readAllMissedCall" variant="subtle" onClick={() => read(onReadAll)}>
              {t('readAll')}
            </Button>
          )}
        </SelectionBar>
      )}
      <ListTable
        columns={[tickColumn(selection, docs), ...columns(attach)]}
        rows={{ docs, ready, isChanging, error, keepStill }}
        rowNames={row => ({ id: idOf?.(row), className: isNew(row) ? 'unread' : 'read' })}
        search={search}
        phoneItem={row => ({ isNew: isNew(row), open: () => open('show', row), ...phoneItem(row) })}
        empty={<NothingCame isSearched={search.isNarrowed} missing={missing} nothing={nothing} />}
      />
      {opened && openRow && (
        <NumberDialog
          {...opened.dialog}
          row={openRow}
          opened={opened.isOpen && !attached?.isOpen}
          columns={columns(attach)}
          onRead={isNew(openRow) ? () => onRead([openRow._id]) : undefined}
        />
      )}
      {attached?.entry && <AttachNumber key={attached.opening} {...attached.entry} {...attached.dialog} />}
    </Page>
  )
})
