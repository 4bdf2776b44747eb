// Codes that stand in records, with the text keys of their labels, and the limits that both sides keep to.

// Phones, e-mail addresses and profiles

export const phoneTypes = ['work', 'private', 'mobile', 'city', 'extension', 'other'] as const
type PhoneType = (typeof phoneTypes)[number]
export const emailTypes = ['private', 'company', 'other'] as const
export type EmailType = (typeof emailTypes)[number]
/** Each is labelled by `social.` and its name. */
export const socialTypes = [
  'facebook',
  'twitter',
  'instagram',
  'telegram',
  'linkedIn',
  'googlePlus',
  'vk',
  'skype',
  'mailRu',
  'other',
] as const
export type SocialType = (typeof socialTypes)[number]

/** What an added row and an import offer. */
export const usualPhoneTypes = ['work', 'mobile', 'city', 'other'] as const satisfies PhoneType[]
export const usualEmailTypes = ['private', 'other'] as const satisfies EmailType[]

export const detailTypeLabels = {
  work: 'contact.phone_is',
  private: 'contact.email_sehsi',
  mobile: 'contact.phone_mobil',
  city: 'contact.phone_seher',
  extension: 'contact.extension',
  company: 'contact.company',
  other: 'contact.other',
} as const satisfies Record<PhoneType | EmailType, string>

// Where customers come from

/** Sources that older records name, with their names in every language. They are not offered any more. */
export const builtInSources: Record<string, string> = {
  fb: 'Facebook',
  'web-sayt': 'Web-sayt',
  ins: 'Instagram',
  link: 'LinkedIn',
  google: 'Google',
  vk: 'VK',
}

// Tasks

/** The kinds of task with their labels and colours, in the order in which forms offer them. */
export const taskProps = {
  topic: { text: 'contact.mesele', color: '#676a6c' },
  call: { text: 'contact.zeng', color: '#3c763d' },
  meet: { text: 'contact.gorus', color: '#f8ac59' },
  email: { text: 'contact.email', color: '#1c84c6' },
  urgent: { text: 'contact.tecili', color: '#ed5565' },
  lunch: { text: 'contact.isguzar_nahar', color: '#e1d545' },
  other: { text: 'contact.diger', color: '#d611c7' },
} as const
export type TaskType = keyof typeof taskProps
export const taskTypes = Object.keys(taskProps) as TaskType[]

/** How long before, in minutes, somebody can be reminded. */
export const TaskRemindTimes = { '10m': 10, '15m': 15, '30m': 30, '1h': 60, '2h': 120, '1d': 1440 } as const

export const recurFreq = ['day', 'week', 'month', 'year'] as const
/** The days on which a monthly task can fall: those that every month has. */
export const monthdays = [...Array.from({ length: 28 }, (_, index) => index + 1), 'lastDay' as const]

// Products and money

export const productTypes = { service: 0, product: 1 } as const
/** An income of a project is a payment, unless it was added as a plain income. */
export const incomeTypes = ['payment', 'income'] as const
/** Chosen where the company has not said which currency it uses. */
export const defaultCurrencyId = 'Slh0UFpRCifdZdnRC'

// Messages and call-backs

/** To whom an e-mail went: the record keeps the place in this list. "other" is the mailbox itself. */
export const emailReceiverTypes = ['contact', 'company', 'other', 'lead', 'project'] as const
export const EmailSenderType = { Private: 0, Company: 1 } as const
/** Mail domains whose mailboxes are connected by an authorisation in place of a password. */
export const Auth_Needed_Services = ['gmail.com']
/** What became of an e-mail that somebody sends. */
export const EmailSentStatus = { Sending: 0, Sent: 1, Failed: 2 } as const
/** What became of a call-back request; each is also a text key. */
export const callbackResolutions = ['noCall', 'noAnswer', 'busy', 'answered', 'failed'] as const

/** What happened to a record, as the journal and notifications name it. */
export const journalActions = [
  'add',
  'change',
  'edit',
  'del',
  'bulk_del',
  'import',
  'export',
  'subscribe',
  'unsubscribe',
  'change_pipeline',
  'change_stage',
  'lead_comp',
  'lead_fail',
  'lead_status_back',
  'project_comp',
  'project_fail',
  'project_status_back',
  'done_task',
  'undone_task',
  'deadline',
  'missed_call',
  'new_payment',
  'edit_offer',
  'send',
  'bulk_send',
] as const
export type JournalAction = (typeof journalActions)[number]

// Export and import

export const Export_Types = ['csv', 'json', 'excel'] as const
/** So many records go into one file. */
export const exportRange = 500
export const importTypes = { Contact: 'ContactImportApi', Company: 'CompanyImportApi' } as const
/** How an imported file writes dates, unless the person says otherwise. */
export const exportDateFormat = 'YYYY-MM-DD HH:mm'

// How many a list shows at first, and how many more each time

export const searchPaginationLimit = 10
/** The search page goes no further: whoever has not found it by then asks for something narrower. */
export const mostFound = 1000
export const journalPaginationLimit = 15
export const notifyPaginationLimit = 15
/** Lists on record cards and on a person's profile. */
export const profilePagination = {
  TaskLimit: 5,
  noteLimit: 5,
  smsLimit: 5,
  leadLimit: 15,
  FollowCompanyLimit: 25,
  FollowContactLimit: 25,
  FollowLeadLimit: 25,
}
export const Email_Limit = 20

// The most there may be

export const Email_Attachment_Limit = 10
/** Megabytes, for all attachments of one e-mail together. */
export const Max_Email_File_Size = 25
export const EmailMaxResendCount = 3
