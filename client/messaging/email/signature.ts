import { t } from 'client/platform/texts'
import { fullName } from 'model/accounts/userHelpers'
import type { OwnUser } from 'model/accounts/users'
import { escapeHtml } from 'model/platform/mergeCodes'

/** What stands under somebody's e-mails, as HTML. */
export const signatureOf = (user: Pick<OwnUser, 'profile'>) =>
  user.profile.emailSign || `<p>${escapeHtml(`${t('contact.headerDefaultEmail')}, ${fullName(user)}`)}</p>`
