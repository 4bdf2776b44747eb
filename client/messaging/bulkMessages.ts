import { BulkEmail, BulkEmailDialog } from './email/BulkEmail'
import { BulkSms, SmsToAll } from './sms/BulkSms'

/** For the lists of those who can be written to: `...bulkMessages`. */
export const bulkMessages = { Email: BulkEmail, EmailDialog: BulkEmailDialog, Sms: BulkSms, SmsToAll }
