/*
 * Shows the offers of a deal page by page and lets people add, edit, download and delete them. The
 * subscription brings the list, and the state read remembers by id and place which offer is on
 * view, so that the page survives changes made by colleagues. While edited is set, OfferForm takes
 * the place of the whole tab and hands back the id of what it saved. Otherwise OfferView renders
 * the offer as text, with the tools the tab passes in according to rights and to whether the deal
 * is open.
 */
import { ActionIcon, Button } from '@mantine/core'
import { IconFileTypePdf, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { useSubscription } from 'client/platform/connection'
import { centsText, numberText } from 'client/platform/numbers'
import { can, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { asItIsNow, useOpened } from 'client/record/entries/useOpened'
import { dictionaries } from 'client/record/fields/choices'
import { currencyName } from 'client/record/names'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { Pager } from 'client/ui/Pager'
import { BusyIcon } from 'client/ui/SaveButton'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { useEver } from 'client/ui/useLast'
import { observer } from 'mobx-react-lite'
import type { OfferRow } from 'model/deals/offerMethods'
import type { OfferItem } from 'model/deals/offers'
import { displaySimpleDate } from 'model/platform/dates'
import { lineKey, type Offerable } from 'model/products/offerable'
import { type ReactNode, useState } from 'react'
import { OfferForm } from './OfferForm'
import lineStyles from './OfferLines.module.css'
import styles from './OffersTab.module.css'
import { LineName, lineTitles, Missing, taxText, useStock } from './OfferTable'
import type { Receiver } from './offerPdf'

interface OffersTabProps {
  /**
   * The currency is used for a new offer; without one the form starts with an empty string.
   */
  deal: { _id: string; status?: boolean | null; currency?: string }
  /** Whom they are for. */
  receiver: Receiver
}

/** The offers of a deal, one on each page, the newest first. One at a time can be edited. */
export const OffersTab = observer(function OffersTab({ deal, receiver }: OffersTabProps) {
  /** Whoever reads one goes on reading it while colleagues add others. The next one takes the place of a deleted one. */
  const [read, setRead] = useState({ id: '', place: 0 })
  // Undefined while reading, 'new' for an offer not stored yet, otherwise the row as it was when
  // editing began.
  const [edited, setEdited] = useState<OfferRow | 'new'>()
  // Goes to autoFocus of the edit button, which is mounted anew when the form closes.
  const wasEdited = useEver(!!edited)
  const { opened, open } = useOpened<OfferRow>()
  const { save } = useSave()
  // LineName and Missing look up branches and stores without subscribing to them, so the tab does
  // it for them.
  useSubscription('getBranchesForSelect')
  useSubscription('getStoresForSelect')
  dictionaries.tax.useEntries()
  const { docs: offers, ready } = useSubscription('leadOffers', deal._id)
  const found = offers.findIndex(({ _id }) => _id === read.id)
  // If the offer on view is gone, its place counts, capped at the last one. Of three offers with
  // the one at place 1 deleted, min(1, 1) shows the former third; with the one at place 2 deleted,
  // min(2, 1) shows the new last one. An empty list gives -1 and thus no offer.
  const place = found < 0 ? Math.min(read.place, offers.length - 1) : found
  const offer = offers[place]
  // Sets state while rendering, which React answers by rendering again at once. The condition
  // keeps this from looping, as id and place match the next time. When a colleague adds an offer
  // in front, the id is found at place 1 and the stored place moves from 0 to 1.
  if (offer && (offer._id !== read.id || place !== read.place)) setRead({ id: offer._id, place })
  // The loose comparison covers null and undefined; both true and false mean that the deal is no
  // longer open.
  const isOpen = deal.status == null

  // Stands below the hooks, which have to run in the same order in each render, whether the form
  // is shown or not. asItIsNow gets the current list, so the form can learn of changes to the
  // offer it edits.
  if (edited) {
    return (
      <OfferForm
        deal={deal._id}
        offer={edited === 'new' ? undefined : asItIsNow(edited, offers)}
        currency={deal.currency ?? ''}
        onClose={saved => {
          // The id decides wherever the offer stands in the list; place 0 matters only if the list
          // does not contain it. Cancelling passes no id and so returns to the offer read before.
          if (saved) setRead({ id: saved, place: 0 })
          setEdited(undefined)
        }}
      />
    )
  }
  // Comes after the form, so a list that is not ready does not replace an offer being written.
  if (!ready) return <SkeletonRows count={4} />
  // False when the deal is closed or the right is missing. The footer then appears only if there
  // are pages to turn.
  const add = isOpen && can('offers', 'add') && (
    <Button variant="default" leftSection={<IconPlus />} onClick={() => setEdited('new')}>
      {t('offer.new')}
    </Button>
  )
  if (!offer) return <EmptyState text={t('offer.noneYet')} action={add} />
  // Says of the first offer that it counts and of the others that they are replaced, but only if
  // there are several. The pager counts from 1 and places from 0, so turning to page 2 stores
  // place 1. The empty id matches no offer, which lets the place decide; the next render fills in
  // the id found there.
  return (
    <>
      {offers.length > 1 && <p className={styles.standing}>{t(place === 0 ? 'offer.counts' : 'offer.isReplaced')}</p>}
      <OfferView
        offer={offer}
        isOpen={isOpen}
        tools={
          <>
            <DownloadButton offer={offer} receiver={receiver} />
            {isOpen && can('offers', 'edit') && (
              <ActionIcon
                className="editData"
                aria-label={t('users.edit')}
                title={t('users.edit')}
                autoFocus={wasEdited}
                onClick={() => setEdited(offer)}
              >
                <IconPencil />
              </ActionIcon>
            )}
            {isOpen && can('offers', 'delete') && (
              <ActionIcon
                aria-label={t('users.delete')}
                title={t('users.delete')}
                onClick={() => open('remove', offer)}
              >
                <IconTrash />
              </ActionIcon>
            )}
          </>
        }
      />
      {(add || offers.length > 1) && (
        <footer className={styles.pages}>
          {add}
          {offers.length > 1 && (
            <Pager page={place + 1} pages={offers.length} onTurn={page => setRead({ id: '', place: page - 1 })} />
          )}
        </footer>
      )}
      {opened?.entry && (
        <ConfirmDialog
          {...opened.dialog}
          id="deleteOffer"
          title={t('offer_delete_title')}
          confirmClass="delete_offer"
          onConfirm={() => save('delete.offer', [opened.entry._id], { done: 'offer_delete_alert' })}
        >
          {t('offer_delete_subtitle', { name: calledApart(opened.entry) })}
        </ConfirmDialog>
      )}
    </>
  )
})

/** Several may have the same number. */
const calledApart = ({ name, startDate, total, currency }: OfferRow) =>
  [name, displaySimpleDate(startDate), total !== undefined && `${centsText(total)} ${currencyName(currency)}`]
    .filter(Boolean)
    .join(', ')

const DownloadButton = observer(function DownloadButton({ offer, receiver }: { offer: OfferRow; receiver: Receiver }) {
  const [busy, setBusy] = useState(false)
  // The code that makes the PDF is loaded on demand. A failed import and a failed download end in
  // the same alert.
  async function download() {
    setBusy(true)
    try {
      const { downloadOffer } = await import('./offerPdf')
      // Awaited so that a failure lands in the catch below and the button stays busy until the
      // download is through.
      await downloadOffer(offer, receiver)
    } catch {
      showAlert('danger', t('error'))
    } finally {
      // Runs after success and failure alike, so the button does not stay busy after an error.
      setBusy(false)
    }
  }
  // A customer would read less than he is offered, or a total of zero.
  if (!['products', 'total', 'currency'].every(field => canSee('offers', field))) return null
  return (
    <BusyIcon
      className="createOfferPdf"
      busy={busy}
      aria-label={t('offer.download')}
      title={t('offer.download')}
      onClick={download}
    >
      <IconFileTypePdf />
    </BusyIcon>
  )
})

interface OfferViewProps {
  offer: OfferRow
  /** Its goods still have to be there. */
  isOpen: boolean
  /**
   * Made by the tab, which knows the rights and the dialogs; the view only places them.
   */
  tools: ReactNode
}

/** The same places as in the form, with text in place of fields. */
const OfferView = observer(function OfferView({ offer, isOpen, tools }: OfferViewProps) {
  // Products and total may be undefined, and their sections are then left out. A total of 0 is
  // still shown, while an empty note is not.
  const { name, currency, startDate, validDate, products, total, note } = offer
  // A hook may not be skipped, so an offer without products asks for the stock of an empty list.
  const stock = useStock(products ?? [])
  return (
    <article className={styles.offer}>
      <div className={styles.facts}>
        <dl>
          <Fact label={t('offer_number')}>{name}</Fact>
          {canSee('offers', 'currency') && <Fact label={t('product.currency')}>{currencyName(currency)}</Fact>}
          {canSee('offers', 'startDate') && <Fact label={t('startDate')}>{displaySimpleDate(startDate)}</Fact>}
          {canSee('offers', 'validDate') && <Fact label={t('offer_end_date')}>{displaySimpleDate(validDate)}</Fact>}
        </dl>
        <div className={styles.tools}>{tools}</div>
      </div>
      {products && (
        <div className={lineStyles.editor}>
          <table className={lineStyles.table}>
            <thead>
              <tr className={lineStyles.head}>
                {lineTitles().map(title => (
                  <th key={title} scope="col">
                    {title}
                  </th>
                ))}
              </tr>
            </thead>
            <tbody>
              {products.map(line => (
                <LineView key={lineKey(line)} line={line} now={stock.get(lineKey(line))} isOpen={isOpen} />
              ))}
            </tbody>
          </table>
          {products.length === 0 && (
            <p className={lineStyles.none}>{t('product.secilmis_product_veya_mehsul_yoxdur')}</p>
          )}
        </div>
      )}
      {total !== undefined && (
        <p className={lineStyles.total}>
          {t('lead.budce')}
          <strong>{centsText(total)}</strong>
          {currencyName(currency)}
        </p>
      )}
      {note && (
        <dl>
          <Fact label={t('offer_note')}>{note}</Fact>
        </dl>
      )}
    </article>
  )
})

/**
 * Anything falsy, such as an empty string or undefined, becomes a dash, so the label never stands
 * alone.
 */
const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className={styles.fact}>
    <dt>{label}</dt>
    <dd>{children || '–'}</dd>
  </div>
)

interface LineViewProps extends Pick<OfferViewProps, 'isOpen'> {
  line: OfferItem
  /**
   * Undefined when the stock has no entry for the line; its name is then plain text instead of a
   * link.
   */
  now: Offerable | undefined
}

const LineView = observer(function LineView({ line, now, isOpen }: LineViewProps) {
  // A line without a count is shown as 1. The total is the one stored with the line and is not
  // worked out again from count and price.
  const { count = 1, price, total } = line
  return (
    <tr className={lineStyles.line}>
      <th scope="row" className={lineStyles.product}>
        <LineName line={line} hasPage={!!now} hasPlace />
      </th>
      <Cell label={t('product.count')}>{numberText(count)}</Cell>
      <Cell label={t('product.price')}>{centsText(price)}</Cell>
      <Cell label={t('product.vergi_novu')}>{taxText(line)}</Cell>
      {/* With a cell for it alone, the line would have more of them than the head, also where it is copied to. */}
      <td className={lineStyles.last}>
        <div className={lineStyles.value}>
          <span>{t('product_total')}</span>
          {centsText(total)}
        </div>
        {isOpen && <Missing line={line} now={now} />}
      </td>
    </tr>
  )
})

/**
 * Repeats the column title beside the value, for layouts in which a line does not fit under the
 * head. The last cell of LineView builds the same pair itself, because it also holds the notice of
 * missing stock.
 */
const Cell = ({ label, children }: { label: string; children: ReactNode }) => (
  <td className={lineStyles.value}>
    <span>{label}</span>
    {children}
  </td>
)
