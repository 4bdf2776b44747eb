import { signOut } from 'client/platform/account'
import { call } from 'client/platform/connection'
import { isIphoneIpadIpod, isPhoneApp } from 'client/platform/device'
import { go } from 'client/platform/route'

/** What a push service puts on the page, or the phone app into its web view. Both may be missing. */
interface PushService {
  /** The id under which this device gets messages; asks for permission where that is still open. */
  playerId(): Promise<string | undefined>
}

declare global {
  interface Window {
    webPush?: PushService
    phonePush?: PushService & { onOpened(listener: (message: { target_url?: string }) => void): void }
  }
}

/** How long a logout waits for the push service. */
const patience = 3000

/** Tells the back-end where this person's messages go, after each login. */
export async function registerForPush() {
  if (isPhoneApp()) {
    const id = await window.phonePush?.playerId()
    if (id) await call('user.setMobilePlayerId', id)
  } else if (!isIphoneIpadIpod()) {
    const id = await window.webPush?.playerId()
    if (id) await call('user.setWebPlayerId', id)
  }
}

/** Messages for this person stop coming to this device; then he is signed out, whatever the push service says. */
export async function logout() {
  await Promise.race([forgetDevice().catch(console.error), new Promise(resolve => setTimeout(resolve, patience))])
  await signOut()
  go('/login')
}

async function forgetDevice() {
  const id = await (isPhoneApp() ? window.phonePush : window.webPush)?.playerId()
  if (id) await call(isPhoneApp() ? 'user.unsetMobilePlayerId' : 'user.unsetWebPlayerId', id)
}

/** A message that the person taps opens its page, but only one of this application. */
export function initMobilePushNotification() {
  window.phonePush?.onOpened(({ target_url }) => {
    const target = target_url ? new URL(target_url, window.location.origin) : undefined
    if (target?.origin === window.location.origin) go(target.pathname + target.search)
  })
}
