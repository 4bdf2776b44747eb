import { isAlertShown } from 'client/platform/alerts'
import { isSaving } from 'client/platform/save'
import { newerVersion } from 'client/platform/version'

const keptUnder = 'renewedTo'

/** Whoever would ask before the tab is closed is asked here: forms, and a running call. Lists object to this alone. */
const wouldLoseSomething = () =>
  isSaving() ||
  isAlertShown() ||
  ['beforeunload', 'renewal'].some(name => !window.dispatchEvent(new Event(name, { cancelable: true })))

/** Goes over to a newer version, unless something would be lost. Tried once for each, so that it never goes round. */
export function renew() {
  const version = newerVersion()
  if (!version || version === sessionStorage.getItem(keptUnder) || wouldLoseSomething()) return
  sessionStorage.setItem(keptUnder, version)
  window.location.reload()
}
