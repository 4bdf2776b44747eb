/*
 * Starts the client: it runs the setup that belongs to the whole page, marks the body when it runs
 * in the phone app, and then renders the app into the page. Registering for push and the console
 * warning happen only in production.
 */
import { initMobilePushNotification, registerForPush } from 'client/activity/push'
import { isPhoneApp } from 'client/platform/device'
import { watchHand } from 'client/platform/hand'
import { onLogin } from 'client/platform/login'
import { t } from 'client/platform/texts'
import { App } from 'client/shell/App'
import { Provider } from 'client/ui/Provider'
import { ignoreSecondClicks } from 'client/ui/secondClicks'
import { createRoot } from 'react-dom/client'

initMobilePushNotification()
watchHand()
ignoreSecondClicks()
document.body.classList.toggle('phoneApp', isPhoneApp())
if (import.meta.env.PROD) {
  // A failed registration is only logged, so it never becomes an unhandled rejection.
  onLogin(() => void registerForPush().catch(console.error))
  warnInConsole()
}

createRoot(document.querySelector('#app')!).render(
  <Provider>
    <App />
  </Provider>,
)

/** Nobody should paste code here because a stranger said so. The text is made only when a console shows it. */
function warnInConsole() {
  const warning = () => undefined
  warning.toString = () => {
    console.log(
      `%c${t('attention')}`,
      'font: 4em sans-serif; color: red; text-shadow: 1px 0 0 black, -1px 0 0 black, 0 1px 0 black, 0 -1px 0 black;',
    )
    console.log(`%c${t('attentionText')}`, 'font: 2em sans-serif; color: black;')
    return ''
  }
  // The %s asks for the function as text, which runs its toString and thereby prints both lines.
  console.log('%s', warning)
}
