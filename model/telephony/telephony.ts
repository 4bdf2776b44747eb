/** The telephony systems that a company can connect; the key stands in its settings. */
export const sipProviders = {
  sip1: { name: 'azerizone', key: 'sip1', showName: 'Azerizone' },
  sip2: { name: 'metronet', key: 'sip2', showName: 'Freeswitch' },
  sip3: { name: 'yeastar', key: 'sip3', showName: 'Yeastar S-Series' },
} as const
export type SipProvider = keyof typeof sipProviders

/** The direction of a call; each is also a text key. */
export const callStatuses = ['outgoing', 'incoming', 'internal', 'transfer', 'error', 'branchLink'] as const
export type CallStatus = (typeof callStatuses)[number]

/** How a call ended; each is also a text key. */
export const callDispositions = [
  'noAnswer',
  'failed',
  'busy',
  'answered',
  'congestion',
  'voicemail',
  'canceled',
  'ring',
] as const
export type CallDisposition = (typeof callDispositions)[number]

/** The directions and ends that the call search of a provider offers. The softphone of sip2 has no such search. */
export const callFilters: Partial<Record<SipProvider, { statuses: CallStatus[]; dispositions: CallDisposition[] }>> = {
  sip1: { statuses: ['outgoing', 'incoming'], dispositions: ['noAnswer', 'answered', 'busy', 'failed'] },
  sip3: { statuses: [...callStatuses], dispositions: callDispositions.filter(end => end !== 'ring') },
}

/** Only `false` marks a missed call as new; older entries do not say. */
export const isUnreadCall = ({ readMissed }: { readMissed?: boolean }) => readMissed === false

/** A customer has called, and nobody has answered. */
export const isLostCall = ({ callStatus, disposition }: { callStatus?: CallStatus; disposition?: CallDisposition }) =>
  callStatus === 'incoming' && disposition !== 'answered'

/** Of two phones that rang for one lost customer: one that is busy says less of him than one that nobody has answered. */
export const saysMore = (call: { disposition?: CallDisposition }, other: { disposition?: CallDisposition }) =>
  call.disposition === 'noAnswer' && other.disposition !== 'noAnswer'

/** Whoever calls a colleague in vain has an entry of his own: this one is of the colleague. */
export const isMissedColleague = ({ callStatus, readMissed }: { callStatus?: CallStatus; readMissed?: boolean }) =>
  callStatus === 'internal' && readMissed !== undefined

/** What an employee can do about a call queue. Fixed members are set at the exchange and can do neither. */
export function queueAction(
  members: { extension: string; membership?: string }[],
  extension: string,
): 'join' | 'leave' | undefined {
  const member = members.find(one => one.extension === extension)
  if (!member) return 'join'
  return member.membership === 'dynamic' ? 'leave' : undefined
}

/** The text key of what went wrong between telephony service and exchange, where the service said so. */
export const exchangeErrorKey = (result?: { success: boolean; errorMessage?: string }) =>
  result && !result.success && result.errorMessage ? `amiErrors.${result.errorMessage}` : undefined
