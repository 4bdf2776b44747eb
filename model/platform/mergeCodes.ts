/** A code such as "!contact.name" in a message text, which each receiver gets with a value of his own record. */
export interface MergeCode {
  code: string
  /** Identifies its button. */
  _id: string
  /** Text key of what it stands for. */
  name: string
  field: string
  /** `field` names another record, whose `fkField` gives the value. */
  fk?: true
  fkField?: string
  collectionName?: RelatedKind
}

type RelatedKind = 'companies' | 'contact'
export type ReceiverType = 'contact' | 'company' | 'lead'

export const mergeCodes: Record<ReceiverType, MergeCode[]> = {
  contact: [
    { code: '!contact.name', _id: 'contactName', name: 'receiverContact', field: 'contactname' },
    {
      code: '!contact.company.name',
      _id: 'contactCompanyName',
      name: 'receiverContactCompany',
      field: 'company',
      fk: true,
      fkField: 'companyname',
      collectionName: 'companies',
    },
  ],
  company: [{ code: '!company.name', _id: 'companyName', name: 'receiverCompany', field: 'companyname' }],
  lead: [
    {
      code: '!deal.contact.name',
      _id: 'leadContactName',
      name: 'receiverLeadContact',
      field: 'contacts',
      fk: true,
      fkField: 'contactname',
      collectionName: 'contact',
    },
    {
      code: '!deal.company.name',
      _id: 'leadCompanyName',
      name: 'receiverLeadCompany',
      field: 'company',
      fk: true,
      fkField: 'companyname',
      collectionName: 'companies',
    },
  ],
}

/** All codes: what the template editors offer. */
export const allMergeCodes = Object.values(mergeCodes).flat()

type Fields = Record<string, unknown>

/** Whom a message goes to. Without a record, or of another type, all codes are left blank. */
export interface Receiver {
  type?: string
  record?: object
  /** The records that an open card names by id. The rows of a list hold names in their place, and need none. */
  related?: Partial<Record<RelatedKind, object>>
}

/** An e-mail's body for one receiver. Names may come from strangers, so they are never markup. */
export const fillEmail = (html: string, receiver: Receiver) => fill(html, receiver, escapeHtml)

/** An SMS text for one receiver, in the letters that every phone shows and that cost least. */
export const fillSms = (text: string, receiver: Receiver) => latinLetters(fill(text, receiver, value => value))

const tags = '(?:<[^<>]*>)*'
/** A part of it may be bold. */
const anyCode = new RegExp(allMergeCodes.map(({ code }) => [...code].join(tags).replaceAll('.', '\\.')).join('|'), 'g')
const untilWords = new RegExp(`^!${tags}`)
const tagsIn = (text: string) => (text.match(/<[^<>]*>/g) ?? []).join('')

/** One pass, so that a name which looks like a code is not filled in turn. No receiver ever sees a code. */
function fill(text: string, receiver: Receiver, write: (value: string) => string): string {
  return text.replace(anyCode, found => {
    const [start] = untilWords.exec(found)!
    const value = write(valueFor(found.replace(/<[^<>]*>/g, ''), receiver)) || ' '
    return tagsIn(start) + value + tagsIn(found.slice(start.length))
  })
}

function valueFor(code: string, { type, record, related }: Receiver): string {
  const entry = (mergeCodes as Record<string, MergeCode[]>)[type ?? '']?.find(one => one.code === code)
  const own = entry && (record as Fields | undefined)?.[entry.field]
  if (!entry || !own) return ''
  if (!entry.fk || !related) return String(own)
  return String((related[entry.collectionName!] as Fields | undefined)?.[entry.fkField!] ?? '')
}

const markup: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, sign => markup[sign]!)

const azerbaijani = 'ƏəÖöĞğÇçŞşİıÜü'
const latin = 'EeOoGgCcSsIiUu'
/** The same text in letters that every phone and every e-mail address can show. */
export const latinLetters = (text: string) =>
  text.replace(/[ƏəÖöĞğÇçŞşİıÜü]/g, letter => latin[azerbaijani.indexOf(letter)]!)
