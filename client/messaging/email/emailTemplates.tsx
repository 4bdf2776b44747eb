/*
 * Describes the list of e-mail templates as data: its rows, form, removal dialog and button texts.
 * The generic entries page is meant to draw it, so there is no markup here.
 */
import { useSubscription } from 'client/platform/connection'
import type { EntryList } from 'client/record/entries/EntriesPage'
import { removal } from 'client/record/entries/EntryRemoval'
import { EmailTemplateForm } from './EmailTemplateForm'

/** The company's texts for e-mails. */
export const emailTemplates: EntryList = {
  title: 'emailTemplates',
  heads: ['templateName'],
  // This is a hook, so it must be called during rendering. Each row carries the whole template as
  // its entry, next to the name shown.
  useRows() {
    const { ready, docs } = useSubscription('emailTemplates')
    return { ready, rows: docs.map(template => ({ entry: template, name: template.name })) }
  },
  Form: EmailTemplateForm,
  Removal: removal({
    dialog: 'emailTemplateDeleteModal',
    title: 'emailTemplateDelete',
    question: 'deleteQuestion',
    button: { id: 'deleteEmailTemplate' },
    method: 'emailTemplate.remove',
    done: 'deletedSuccessfully',
  }),
  buttons: { add: 'addEmailTemplate', edit: 'editEmailTemplate', remove: 'deleteEmailTemplate' },
}
