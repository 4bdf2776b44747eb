import { signOut } from 'client/platform/account'
import { call } from 'client/platform/connection'
import { isIphoneIpadIpod, isPhoneApp } from 'client/platform/device'
import { go } from 'client/platform/route'

/** What the phone app puts into its web view; it may be missing. */
interface PhonePush {
  /** The id under which this device gets messages. */
  playerId(): Promise<string | undefined>
  onOpened(listener: (message: { target_url?: string }) => void): void
}

declare global {
  interface Window {
    phonePush?: PhonePush
  }
}

/** So long a logout waits for the push service. */
const pushTimeout = 3000

/** Tells the back-end where this person's messages go, after each login. */
export async function registerForPush() {
  if (isPhoneApp()) {
    const id = await window.phonePush?.playerId()
    if (id) await call('user.setMobilePlayerId', id)
  } else if (!isIphoneIpadIpod() && 'PushManager' in window && (await isAllowed())) {
    const { endpoint, keys } = (await subscribe()).toJSON()
    await call('user.setWebPlayerId', { endpoint: endpoint!, keys: { p256dh: keys!.p256dh!, auth: keys!.auth! } })
  }
}

/** Some browsers ask people only when they have just clicked. */
async function isAllowed() {
  if (Notification.permission === 'default') {
    await new Promise(resolve => window.addEventListener('click', resolve, { once: true }))
    await Notification.requestPermission()
  }
  return Notification.permission === 'granted'
}

async function subscribe(): Promise<PushSubscription> {
  const [applicationServerKey] = await Promise.all([call('user.pushKey'), navigator.serviceWorker.register('/push.js')])
  const { pushManager } = await navigator.serviceWorker.ready
  const wanted = { userVisibleOnly: true, applicationServerKey }
  return pushManager.subscribe(wanted).catch(async error => {
    // An address that was given for other keys stands in the way.
    if (!(await (await pushManager.getSubscription())?.unsubscribe())) throw error
    return pushManager.subscribe(wanted)
  })
}

/** Messages for this person stop coming to this device; then he is signed out, whatever the push service says. */
export async function logout() {
  await Promise.race([forgetDevice().catch(console.error), new Promise(resolve => setTimeout(resolve, pushTimeout))])
  await signOut()
  go('/login')
}

async function forgetDevice() {
  if (isPhoneApp()) {
    const id = await window.phonePush?.playerId()
    if (id) await call('user.unsetMobilePlayerId', id)
  } else {
    const registration = await navigator.serviceWorker?.getRegistration()
    const subscription = await registration?.pushManager.getSubscription()
    // The browser takes none any more, even where the back-end cannot be reached.
    if (subscription)
      await Promise.all([subscription.unsubscribe(), call('user.unsetWebPlayerId', subscription.endpoint)])
  }
}

/** A message that the person taps opens its page, but only one of this application. */
export function initMobilePushNotification() {
  window.phonePush?.onOpened(({ target_url }) => {
    const target = target_url ? new URL(target_url, window.location.origin) : undefined
    if (target?.origin === window.location.origin) go(target.pathname + target.search)
  })
}
