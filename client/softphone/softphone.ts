/*
 * Runs the phone's page between three sides: the surrounding program, which calls the functions
 * put on window and hears back through post; the server, heard through the handlers given to
 * VertoClient; and the person, whose clicks and keys are bound further down. They all change the
 * same module variables, above all current and waiting, and draw then derives the page from these.
 * follow carries each new state of a call into them. A changed login waits in wanted until no call
 * is current.
 */
import './softphone.css'
import { markWhole, withKey } from 'client/platform/markWhole'
import { Meaning } from 'client/platform/meaning'
import { play, sound } from 'client/platform/sounds'
import { durationText } from 'model/platform/durations'
import { shownNumber } from 'model/platform/phones'
import type { UserSipSettings } from 'model/telephony/sipSettings'
import { type CallerInfo, drawCaller, knownName, noteCaller } from './callerInfo'
import { hearConference, leaveConference, sendMessage } from './conference'
import { make, part, type SoftphoneText, speak, t } from './parts'
import type { VertoCall } from './VertoCall'
import { VertoClient, type VertoLogin } from './VertoClient'

/**
 * Ids of elements in the page, of which draw shows exactly one at a time.
 */
const screens = [
  'page-login',
  'page-main',
  'page-incall',
  'dialog-incoming-call',
  'dialog-hold',
  'dialog-login-error',
] as const
type Screen = (typeof screens)[number]

let client: VertoClient | undefined
/** What the program around us has said last. It waits until a call is over. */
let wanted: VertoLogin | undefined
/**
 * True only after a successful login, not as soon as the socket is open.
 */
let isOnline = false
let hasFailedLogin = false
/** When the server was last lost. */
let lostAt: Date | undefined
/** The call that the person is busy with. Others who call meanwhile wait beside it. */
let current: VertoCall | undefined
/**
 * In the order in which they called; the first moves up when the current call is gone.
 */
let waiting: VertoCall[] = []
/** Another current call, or one that is answered or held, brings "Decline" and "End call" where something else was. */
const meaning = new Meaning(undefined, true)
/** Those who wait only move each other. */
const waitingMeaning = new Meaning('', true)
let lacksMicrophone = false
/**
 * Set only by openTransfer, together with the number that was refused.
 */
let isTransferRefused = false
/** Milliseconds of talking. */
let duration: number | undefined
let tick: ReturnType<typeof setInterval> | undefined

const ring = sound('phoneRing')
ring.loop = true

/** Plays what the other side says. */
const speaker = make('audio', { id: 'webcam', autoplay: true, hidden: true })
document.body.append(speaker)

const field = part<HTMLInputElement>('ext')
const destination = part<HTMLInputElement>('xferto')
const transferBlock = part('xferdiv')

/**
 * The browser delivers this only if the surrounding window has the same origin as this page.
 */
function post(event: string, fields: object) {
  window.parent.postMessage({ event, userAgent: navigator.userAgent, ...fields }, window.location.origin)
}

// What is shown

const labels: Record<string, SoftphoneText> = {
  cannotConnectText: 'cannotConnect',
  clearbtn: 'clear',
  callbtn: 'call',
  completexferbtn2: 'transfer',
  completexferbtn: 'completeTransfer',
  cancelxferbtn: 'cancelTransfer',
  hold: 'hold',
  hupbtn: 'endCall',
  callOnHold: 'callOnHold',
  tcallOnHold: 'tcallOnHold',
  resumeCall: 'resumeCall',
  ansbtn: 'answer',
  incomingCall: 'incommingCall',
  declinebtn: 'decline',
  loginError: 'loginError',
  callerInfoContact: 'contact',
  errorLoggingIn: 'errorLoggingIn',
  noLoginInfo: 'noLoginInfo',
  callerInfoCompany: 'company',
  callerOpenDeals: 'recentOpenDeals',
  callerInfoNumber: 'number',
}

function initLanguage(lang: string) {
  speak(lang)
  for (const [id, text] of Object.entries(labels)) part(id).textContent = t(text)
  field.ariaLabel = destination.ariaLabel = t('number')
}

/**
 * A call comes before everything else, so a failed login or a lost server never hides it. The
 * login page stands only until the server has first answered or been lost; after that lostAt keeps
 * the main page, even offline.
 */
function screen(): Screen {
  if (current?.state === 'ringing') return 'dialog-incoming-call'
  if (current?.state === 'held') return 'dialog-hold'
  if (current) return 'page-incall'
  if (hasFailedLogin) return 'dialog-login-error'
  return isOnline || lostAt ? 'page-main' : 'page-login'
}

const titles: Partial<Record<VertoCall['state'], SoftphoneText>> = {
  trying: 'calling',
  early: 'calling',
  active: 'talkingTo',
  held: 'talkingTo',
  ringing: 'callFrom',
}

/**
 * May be called at any time and as often as one likes: it reads the state anew and keeps nothing
 * of its own but the two meanings.
 */
function draw() {
  const shown = screen()
  // Closed, the phone comes up under somebody's hand when others ring.
  if (window.frameElement?.getClientRects().length === 0) meaning.becomes(undefined)
  // Screen and call together make the key, so answering or holding the same call changes it as
  // much as another call does.
  meaning.becomes(current && `${shown} ${current.callID}`)
  waitingMeaning.becomes([current, ...waiting].map(call => call?.callID).join())
  for (const id of screens) part(id).hidden = id !== shown
  part('online').hidden = !isOnline
  part('offline').hidden = isOnline

  const errors = [
    ...(lacksMicrophone ? [t('noMicrophone')] : []),
    ...(isTransferRefused ? [t('wrongNumber')] : []),
    ...(lostAt && !isOnline ? [`${t('connectionError')}.`, t('lastAttempt', { date: timeOf(lostAt) })] : []),
  ]
  part('errordisplay').textContent = errors.join('\n')
  part('errordisplay').hidden = errors.length === 0

  const title = current && titles[current.state]
  part('calltitle').textContent = title ? t(title, { caller: shownNumber(current!.remote_caller_id_number) }) : ''
  part('calltitle').className = `title ${current?.state === 'active' ? 'on' : 'rings'}`
  // A held call has its own screen, where it is resumed.
  part<HTMLButtonElement>('hold').disabled = current?.state !== 'active'
  drawDuration()
  if (current) {
    drawCaller(current.remote_caller_id_number, { hasTitle: current.state !== 'ringing', open: openRecord })
    // These two elements exist once in the page and are moved into whichever screen is shown,
    // behind its first child.
    part(shown).firstElementChild!.after(part('caller'), part('callerInfo'))
  }
  part('waiting').replaceChildren(...waiting.map(waitingLine))

  if (current?.state === 'ringing') void ringAloud()
  else ring.pause()
}

/** Held by the window in which somebody is in a call, so that no other one rings into his ear. */
const inCall = 'softphone in a call'
/**
 * Does nothing until a lock has been granted, so it can be called without asking.
 */
let leaveCall = () => {}

async function ringAloud() {
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  // The state is checked again because the call may have been answered or ended while the locks
  // were queried. A browser without locks finds none held and rings.
  if (held.some(({ name }) => name === inCall) || current?.state !== 'ringing') return
  // draw comes here on every change during ringing; a sound that is already playing is left alone.
  if (ring.paused) await play(ring)
}

/**
 * The lock lasts as long as its promise is open, and leaveCall resolves it. A lock from before is
 * let go first, since its leaveCall would be overwritten. Shared mode lets several windows hold it
 * side by side instead of queueing.
 */
function enterCall() {
  leaveCall()
  void navigator.locks?.request(inCall, { mode: 'shared' }, () => new Promise<void>(leave => (leaveCall = leave)))
}

function drawDuration() {
  // No time is shown before the first full second.
  const text = duration ? durationText(duration / 1000).replaceAll(':', ' : ') : ''
  for (const place of document.querySelectorAll('.duration')) place.textContent = text
}

/** Somebody who calls during another call. */
function waitingLine(call: VertoCall) {
  const number = call.remote_caller_id_number
  const decline = make('button', { type: 'button', textContent: t('decline') })
  decline.onclick = () => {
    if (waitingMeaning.isMeant()) reject(call)
  }
  return make(
    'li',
    {},
    make('b', { textContent: [knownName(number), shownNumber(number)].filter(Boolean).join(', ') }),
    decline,
  )
}

/**
 * Local time as hours, minutes and seconds: "14:05:09 GMT+0400" is cut to "14:05:09".
 */
const timeOf = (date: Date) => date.toTimeString().slice(0, 8)

const openRecord = (route: string) => post('changeRoute', { route })

// What the server tells

function signIn() {
  // Any change of the settings comes here, and most of them change nothing for us.
  if (current || JSON.stringify(client?.account) === JSON.stringify(wanted)) return
  // Only reached without a call and with a login that differs, so the old connection can go. Equal
  // logins give equal JSON because loginOf always writes the fields in the same order.
  client?.close()
  isOnline = hasFailedLogin = false
  lostAt = undefined
  client = undefined
  if (!wanted) return
  client = new VertoClient(wanted, {
    onLogin(isRight) {
      isOnline = isRight
      hasFailedLogin = !isRight
      // Counts as a loss too: once the error dialog is closed, lostAt leads to the main page
      // instead of back to the login page.
      if (!isRight) lostAt = new Date()
      draw()
    },
    onClose() {
      isOnline = false
      lostAt = new Date()
      draw()
    },
    onState(call) {
      follow(call)
      draw()
    },
    onMessage(call, message) {
      const { callID: callId, remote_caller_id_number: number } = call
      if (message.kind === 'display') post('vertoDisplay', { number, callId })
      // Conference news of a waiting call is left out, as the page has room for only one
      // conference.
      if (call === current) hearConference(message)
      draw()
    },
  })
}

/**
 * Runs for each state that a call reports. A new ringing call becomes current or joins the queue,
 * and "destroy" alone takes it out again; at "hangup" it is still there.
 */
function follow(call: VertoCall) {
  const { callID: callId, state, remote_caller_id_number: number } = call
  const isNew = call !== current && !waiting.includes(call)
  lacksMicrophone = call.lacksMicrophone
  if (state === 'ringing' && isNew) {
    post('vertoRinging', { number, callId, userNumber: client!.account.callerNumber })
    if (current) waiting = [...waiting, call]
    else current = call
  }
  // A waiting call must not touch the clock of the one that is being talked on.
  if (call === current) count(state === 'active')
  // A call resumed with time on its clock does not pass here again.
  if (state === 'active' && duration === undefined) {
    post('vertoInCall', { callId })
    enterCall()
  }
  if (state === 'active') speaker.srcObject = call.sound
  // Time is kept for the current call only; for a waiting one, or before the first second, null is
  // sent.
  if (state === 'hangup') post('vertoHangup', { callId, duration: (call === current && duration) || null })
  if (state !== 'destroy') return
  waiting = waiting.filter(other => other !== call)
  if (call !== current) return
  part('main_info').textContent = t('callEnded')
  // Marks the dialled number, so that the next one typed replaces it.
  if (!call.isIncoming) field.setSelectionRange(0, field.value.length)
  duration = undefined
  openTransfer(false)
  leaveConference()
  leaveCall()
  // Has to precede signIn, which holds back while there is a current call: a new login therefore
  // waits until the queue is empty as well.
  current = waiting.shift()
  signIn()
}

/** A call that was held counts on from where it stood. */
function count(isTalking: boolean) {
  // A call may report "active" more than once; a second interval beside the first would count
  // double.
  clearInterval(tick)
  tick = undefined
  if (!isTalking) return
  // Adds to what is there: a call held at 65000 goes on with 66000.
  tick = setInterval(() => {
    duration = (duration ?? 0) + 1000
    drawDuration()
  }, 1000)
}

// What the program around us asks for

function init(settings?: UserSipSettings, lang = 'en') {
  // Comes first, because draw already needs texts in the right language.
  initLanguage(lang)
  // Stored even during a call; signIn then returns without effect, and follow calls it again after
  // the end.
  wanted = settings && loginOf(settings)
  signIn()
  draw()
}

/**
 * Without an identity there is no login, which signs the phone out.
 */
function loginOf({ identities: [identity], sipRegistrar, server = '' }: UserSipSettings): VertoLogin | undefined {
  if (!identity) return undefined
  const { host = '', port } = sipRegistrar ?? {}
  // Ours is named without the address that the program was opened at.
  const socketUrl = new URL(server, window.location.href)
  // Turns "https:" into "wss:" and "http:" into "ws:"; an address that already begins with "ws"
  // stays.
  socketUrl.protocol = socketUrl.protocol.replace('http', 'ws')
  return {
    socketUrl: socketUrl.href,
    login: `${identity.username}@${host}${port ? `:${port}` : ''}`,
    passwd: identity.secret ?? '',
    callerNumber: identity.username,
  }
}

/**
 * If docall cannot start a call now, the number still stands in the field.
 */
function callNumber(number: string) {
  field.value = number
  docall()
}

/**
 * The card may come when the call is already on the screen, hence the new drawing.
 */
function setCallerInfo(info?: CallerInfo) {
  if (info) noteCaller(info)
  draw()
}

function docall() {
  // One call at a time: a second one would push the first out of current, and nothing could end it
  // from the page.
  if (current || !client || !isOnline) return
  // A single digit is enough; the rest is left to the server.
  const isNumber = /\d/.test(field.value)
  part('main_info').textContent = t(isNumber ? 'trying' : 'wrongNumber')
  if (!isNumber) return
  // Taken over here by hand, as follow adopts only ringing calls by itself.
  current = client.newCall(field.value)
  const { callID: callId, destination_number: number } = current
  post('vertoDoCall', { callId, number, userNumber: client.account.callerNumber })
  draw()
}

function endCall() {
  // A call not yet answered is declined, which the surrounding program hears as "vertoReject".
  if (current?.state === 'ringing') return reject(current)
  duration = undefined
  void current?.hangUp()
}

// Functions of a module cannot be reached from outside unless they are put on window.
Object.assign(window, { init, callNumber, setCallerInfo, docall, endCall })

// What the person does

function reject(call: VertoCall) {
  post('vertoReject', { callId: call.callID })
  void call.hangUp('CALL_REJECTED')
}

/**
 * A number is given only when it was refused: then it returns to the field and the error shows.
 * Every other opening or closing clears both.
 */
function openTransfer(isOpen: boolean, number = '') {
  isTransferRefused = number !== ''
  destination.value = number
  transferBlock.hidden = !isOpen
  if (isOpen) destination.focus()
  draw()
}

/**
 * The first press opens the block, the second sends what was typed; with an empty field it only
 * closes.
 */
function transfer() {
  const number = destination.value.trim()
  // Both are read before openTransfer empties the field and turns the block over. The call is kept
  // because another may be current by the time the transfer fails, and the error must not appear
  // there.
  const call = current
  const isOpen = !transferBlock.hidden
  openTransfer(!isOpen)
  if (isOpen && number) call?.transfer(number).catch(() => call === current && openTransfer(true, number))
}

/**
 * While a transfer is being typed, the keys fill in its number instead of sounding in the call.
 */
function pressTone(tone: string) {
  if (transferBlock.hidden) void current?.sendTone(tone)
  else destination.value += tone
}

/** His own call has not come under his hand unawares. */
const isOwn = () => waiting.length === 0 && (current?.state === 'trying' || current?.state === 'early')

/** Whoever answers unawares loses nobody; all else that ends or begins a call has to be meant. */
const meant = (act: () => void) => (event: MouseEvent) => {
  // The second half of a double click does not end what the first has begun.
  if (isOwn() ? event.detail < 2 : meaning.isMeant()) act()
}

/**
 * Handlers by the id of their button. Those wrapped in meant can end or begin a call; the others
 * act on any click.
 */
const clicks: Record<string, (event: MouseEvent) => void> = {
  clearbtn() {
    field.value = ''
  },
  callbtn: meant(docall),
  ansbtn: () => void current?.answer(),
  declinebtn: meant(() => current && reject(current)),
  hupbtn: meant(endCall),
  hold: () => void current?.toggleHold(),
  resumeCall: () => void current?.toggleHold(),
  completexferbtn2: transfer,
  completexferbtn: transfer,
  cancelxferbtn: () => openTransfer(false),
  chatsend: () => sendMessage(current),
  closeLoginError() {
    hasFailedLogin = false
    draw()
  },
}
// part throws for an id that the page lacks, so each name above must exist there.
for (const [id, act] of Object.entries(clicks)) part(id).onclick = act

// Each key is made twice: one for the number to dial, one for tones during a call.
for (const key of '123456789*0#') {
  const dialled = make('button', { type: 'button', className: 'dialbtn', textContent: key })
  dialled.onclick = () => {
    field.value = withKey(field, key)
    field.focus()
  }
  part('dialpad').append(dialled)
  const tone = make('button', { type: 'button', className: 'dtmf', textContent: key })
  tone.onclick = () => pressTone(key)
  part('keypad').append(tone)
}

field.onmousedown = markWhole
field.onkeydown = ({ key }) => {
  if (key === 'Enter') docall()
}
destination.onkeydown = ({ key }) => {
  if (key === 'Enter') transfer()
  if (key === 'Escape') openTransfer(false)
}
part('chatmsg').onkeydown = event => {
  if (event.key !== 'Enter' || event.shiftKey) return
  // Keeps Enter from adding a line break; with Shift it does so as usual.
  event.preventDefault()
  sendMessage(current)
}
document.onkeydown = ({ key, target }) => {
  // Digits typed into a field belong to that field and must not sound in the call as well.
  const isTyping = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
  if (!isTyping && screen() === 'page-incall' && /^[\d*#]$/.test(key)) pressTone(key)
}

// Shows the login page until init is called.
draw()
