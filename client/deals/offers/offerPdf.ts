import { Currencies, Tenants } from 'client/platform/collections'
import { centsText, numberText } from 'client/platform/numbers'
import { saveFile } from 'client/platform/saveFile'
import { t } from 'client/platform/texts'
import { fileLink } from 'client/platform/uploads'
import type { OfferRow } from 'model/deals/offerMethods'
import type { OfferPaper } from 'model/deals/papers'
import { displaySimpleDate } from 'model/platform/dates'
import type { Content, TDocumentDefinitions } from 'pdfmake/interfaces'
import { pdfText } from './pdfText'

/** Whom an offer is for, as far as the person may know. */
export type Receiver = Omit<OfferPaper, 'sender'>

/** Makes the offer as a PDF, here in the browser. What writes it is fetched with the first one. */
export async function downloadOffer(offer: OfferRow, receiver: Receiver) {
  const { name, bankRequisite, profile } = Tenants.findOne() ?? {}
  const sender = { name, voen: bankRequisite?.bankvoen, logo: profile?.logo }
  const paper = offer.paper ?? { ...receiver, sender }
  const [{ default: pdfmake }, { default: regular }, { default: medium }, logo] = await Promise.all([
    import('pdfmake/build/pdfmake.min'),
    import('pdfmake/fonts/Roboto/Roboto-Regular.ttf?url'),
    import('pdfmake/fonts/Roboto/Roboto-Medium.ttf?url'),
    pictureOf(paper.sender.logo),
  ])
  const [normal, bold] = [regular, medium].map(path => new URL(path, location.origin).href)
  // It writes ə, ş and ₼, which the fonts that every PDF reader has do not know.
  pdfmake.setFonts({ Roboto: { normal, bold } })
  pdfmake.setUrlAccessPolicy(address => new URL(address).origin === location.origin)
  const write = (logo?: string) => pdfmake.createPdf(offerDocument(offer, paper, logo)).getBlob()
  // Many offers have the same number.
  const title = [offer.name, paper.company || paper.contact].filter(Boolean).join(', ')
  // A picture may be damaged; the offer is needed all the same.
  saveFile(`${title}.pdf`, await write(logo).catch(() => write()))
}

/** For the 200 × 100 points that it has on paper, sharp enough for a printer. */
const [mostWide, mostHigh] = [800, 400]

/** Drawn anew: what writes the PDF misreads pictures with few colours, and takes up large ones as they are. */
async function pictureOf(logo: string | undefined): Promise<string | undefined> {
  if (!logo) return
  const picture = new Image()
  picture.src = fileLink({ _id: logo, collection: 'profile_images' })
  try {
    await picture.decode()
  } catch {
    // Without a connection it goes without.
    return
  }
  const { naturalWidth, naturalHeight } = picture
  const scale = Math.min(1, mostWide / naturalWidth, mostHigh / naturalHeight)
  const canvas = document.createElement('canvas')
  canvas.width = naturalWidth * scale
  canvas.height = naturalHeight * scale
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL()
}

const blue = '#1C84C6'
const lightBlue = '#59ace0'
const widths = [200, 90, 90, 40, '*'] as const
/** A figure has no place to break, and would push the table over the margin: a long one is written smaller. */
const sizeOf = (text: string, width: number) =>
  Math.min(12, (1.9 * width) / Math.max(...text.split(' ').map(word => word.length)))

/** A sheet with sender and page foot on every page. Lengths are in points. */
function offerDocument(
  offer: OfferRow,
  { sender, contact, company, voen }: OfferPaper,
  logo?: string,
): TDocumentDefinitions {
  const { name, startDate, validDate, products = [], total, currency, note } = offer
  const taxNumber = (number: string | undefined) => (number ? `${t('sms.company_voen')}: ${number}` : '')
  const titled = (title: string, ...lines: (string | undefined)[]): Content => [
    { text: title, style: 'title' },
    ...lines.filter(line => !!line).map((line): Content => ({ stack: [pdfText(line!, 120)], marginTop: 5 })),
  ]
  const lines = products.map(({ name = '', count, price, percent = 0, total }) => [
    name,
    count === undefined ? '' : numberText(count),
    price === undefined ? '' : centsText(price),
    `${numberText(percent)}\u00a0%`,
    total === undefined ? '' : centsText(total),
  ])

  return {
    info: { title: name },
    pageMargins: [30, 170, 30, 70],
    header: {
      margin: 30,
      columns: [
        logo ? { image: logo, fit: [200, 100] } : '',
        { alignment: 'right', stack: [pdfText(sender.name ?? '', 250), taxNumber(sender.voen) || ' '] },
      ],
    },
    footer: (page, pageCount) => ({
      columns: [
        { text: pageCount > 1 ? `${page} / ${pageCount}` : '', color: blue },
        { text: t('created_by_tolvan'), alignment: 'right', color: '#ddd' },
      ],
      fontSize: 10,
      margin: 30,
    }),
    content: [
      {
        columnGap: 10,
        columns: [
          titled(t('contact.emailKime'), contact, company, taxNumber(voen)),
          titled(t('_date'), displaySimpleDate(startDate)),
          titled(t('offer_end_date'), displaySimpleDate(validDate)),
          titled(t('offer_number'), name),
        ],
      },
      {
        table: {
          widths: [...widths],
          // The names of the columns stand on every page.
          headerRows: 1,
          dontBreakRows: true,
          body: [[t('_name'), t('_count'), t('_price'), t('_tax'), t('product_total')], ...lines].map(
            ([name = '', ...others]) => [
              pdfText(name, widths[0], '#fff'),
              // The last one has 75 points.
              ...others.map((text, index) => ({
                text,
                color: '#fff',
                fontSize: sizeOf(text, index === 2 ? widths[3] : 75),
              })),
            ],
          ),
        },
        layout: { defaultBorder: false, hLineWidth: () => 0, fillColor: row => (row === 0 ? blue : lightBlue) },
        marginTop: 60,
      },
      {
        text: `${t('_total')}: ${centsText(total)} ${Currencies.get(currency ?? '')?.name ?? ''}`,
        alignment: 'right',
        marginTop: 30,
        fontSize: 13,
        bold: true,
        color: blue,
      },
      ...(note ? [{ text: t('_note'), style: 'title', marginTop: 50 }, pdfText(note, 535)] : []),
    ],
    styles: { title: { fontSize: 12, bold: true, color: blue, marginTop: 5 } },
  }
}
