import { chatNews } from './messaging/whatsapp/webHook'
import { pulpalResults } from './payments/results'
import type { WebHook } from './platform/webHooks'
import { azerizoneCalls, azerizoneRedirects } from './telephony/azerizone'

/** What outside services tell us by themselves, each from its own room. */
export const webHooks: WebHook[] = [azerizoneCalls, azerizoneRedirects, chatNews, pulpalResults]
