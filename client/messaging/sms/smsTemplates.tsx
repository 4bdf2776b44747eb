/*
 * Describes the list of SMS templates: its rows, form, removal and buttons. The settings page
 * hands it to `EntriesPage`.
 */
import { useSubscription } from 'client/platform/connection'
import type { EntryList } from 'client/record/entries/EntriesPage'
import { removal } from 'client/record/entries/EntryRemoval'
import { SmsTemplateForm } from './SmsTemplateForm'

/**
 * A text of 20 characters is shown whole; one of 21 becomes its first 20 and three dots.
 */
const shownText = 20

/** The company's texts for SMS. */
export const smsTemplates: EntryList = {
  title: 'smsTemplates',
  heads: ['templateName', 'contact.metn'],
  // A hook, to be called while rendering. `entry` keeps the whole template, while `about` holds
  // the shortened text.
  useRows() {
    const { ready, docs } = useSubscription('smsTemplates')
    return {
      ready,
      rows: docs.map(template => ({
        entry: template,
        name: template.name,
        about: template.text.length > shownText ? `${template.text.slice(0, shownText)}...` : template.text,
      })),
    }
  },
  Form: SmsTemplateForm,
  Removal: removal({
    dialog: 'deleteModal',
    title: 'smsTemplateDeleteTitle',
    question: 'smsTemplateDeleteContent',
    button: { id: 'deleteButton' },
    method: 'deleteSmsTemplate',
    done: 'deletedSuccessfully',
  }),
  buttons: { add: 'addSmsTemplate', edit: 'editTemplate', remove: 'deleteTemplate' },
}
