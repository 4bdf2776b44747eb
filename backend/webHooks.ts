import { pulpalResults } from './payments/results'
import type { WebHook } from './platform/webHooks'

/** What outside services tell us by themselves, each from its own room. */
export const webHooks: WebHook[] = [pulpalResults]
