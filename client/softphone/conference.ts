/*
 * Shows the conference that a call is in, with its members and its chat, and sends what is written
 * there. Joining stores chatPartner and opens both blocks, leaving clears it and hides them, and
 * sendMessage does nothing without it. Messages come in through hearConference, which softphone.ts
 * feeds with those of the current call.
 */
import { messageParts } from './messageParts'
import { make, part } from './parts'
import type { VertoCall } from './VertoCall'
import type { ChatMessage, ConferenceEvent, ConferenceMember, VertoMessage } from './VertoClient'

/** Where messages go while the call is in a conference. */
let chatPartner: string | undefined

/**
 * Display messages, events without data and unknown actions change nothing here.
 */
export function hearConference(message: VertoMessage) {
  if (message.kind === 'info') return showMessage(message.data)
  if (message.kind !== 'pvtEvent' || !message.data) return
  const { action, members = [], chatID } = message.data
  if (action === 'conference-liveArray-join') join(chatID, members)
  else if (action === 'conference-liveArray-part') leaveConference()
  else if (action === 'conference-liveArray-members') showMembers(members)
}

/**
 * Empties the chat, so that nothing of an earlier conference is read as part of this one.
 */
function join(chatID: ConferenceEvent['chatID'], members: ConferenceMember[]) {
  leaveConference()
  chatPartner = chatID
  part('chatwin').replaceChildren()
  part('conf').hidden = part('message').hidden = false
  showMembers(members)
}

function showMembers(members: ConferenceMember[]) {
  part('conf_count').textContent = `${members.length}`
  part('conf_list').replaceChildren(
    ...members.map(({ name, number }) => make('li', { textContent: [name, number].filter(Boolean).join(' ') })),
  )
}

export function leaveConference() {
  part('conf').hidden = part('message').hidden = true
  chatPartner = undefined
}

/**
 * Texts are appended as strings and become text nodes, so "<b>" in a message is shown as typed.
 */
function showMessage({ body, from = '', from_msg_name }: ChatMessage) {
  const shown = messageParts(body).map(each => {
    if ('text' in each) return each.text
    if ('isLineEnd' in each) return make('br')
    const content = each.picture ? make('img', { className: 'chatimg', src: each.picture, alt: each.link }) : each.link
    return make('a', { href: each.link, target: '_blank', rel: 'noopener noreferrer' }, content)
  })
  // An empty name counts as none, and the sender's "from" takes its place.
  const sender = make('span', { className: 'chatuid', textContent: `${from_msg_name || from}:` })
  const chat = part('chatwin')
  chat.append(sender, make('br'), ...shown, make('br'))
  chat.scrollTo({ top: chat.scrollHeight, behavior: 'smooth' })
}

/** What one has written comes back from the conference, as to all others. */
export function sendMessage(call: VertoCall | undefined) {
  const field = part<HTMLTextAreaElement>('chatmsg')
  if (!call || !chatPartner || !field.value.trim()) return
  const { caller_id_name, caller_id_number } = call
  void call.sendMessage({
    to: chatPartner,
    body: field.value,
    from_msg_name: caller_id_name,
    from_msg_number: caller_id_number,
  })
  // Emptied at once, without waiting for the server to answer.
  field.value = ''
}
