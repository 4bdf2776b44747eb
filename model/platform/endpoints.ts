/**
 * The addresses that pages show to copy or open by themselves, for a service reached at `App_Domain`. The back-end routes
 * the same paths. A token or the id of a record follows each of them.
 */
export const endpointsAt = (App_Domain: string) => ({
  App_Domain,
  Telephony_Service: {
    /** A recording. */
    HTTPFileEndpoint: `${App_Domain}/api/v1/fs/getRecordFile?token=`,
    AzerizoneRedirectEndpoint: `${App_Domain}/azerizone/call/redirect?token=`,
    AzerizoneEventEndpoint: `${App_Domain}/azerizone/call/event?token=`,
  },
  /** Called by the payment and the WhatsApp gateway. */
  WebAPIWebHooks: {
    Pulpal: `${App_Domain}/pulpal/result?secret=`,
    Wazzup: `${App_Domain}/wazzup/webhook?secret=`,
  },
  CallbackService: { InstallJS: `${App_Domain}/callback/js/install.js` },
  /** A form has "/form/" and its id behind it. */
  WebFormService: { Endpoint: App_Domain },
})
