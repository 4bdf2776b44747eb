/*
 * Describes to entryForm how a mail template is written: its schema, a name, a formatted text and
 * the method that saves it. The codes to insert are tied to the path html, so a picked one belongs
 * to the text, not to the name.
 */
import { CodeButtons } from 'client/messaging/CodeButtons'
import { entryForm } from 'client/record/entries/EntryForm'
import { EmailTemplateEntry } from 'model/messaging/emailMethods'

/** A new template for e-mails, or one that is there. */
export const EmailTemplateForm = entryForm({
  schema: EmailTemplateEntry,
  fields: [
    { path: 'name', label: 'templateName', input: 'templateName', max: 500 },
    { path: 'html', label: 'contact.metn', input: 'templateHtml', isFormatted: true, className: 'mail-text' },
  ],
  inserts: { path: 'html', Buttons: ({ onPick }) => <CodeButtons buttonClass="mergeCodeInEmail" onPick={onPick} /> },
  add: {
    id: 'emailTemplateModal',
    title: 'template',
    saveText: 'save',
    formClass: 'saveEmailTemplate',
    closeId: 'listEmailTemplate',
    method: 'emailTemplate.save',
    args: template => [template],
    done: 'savedSuccessfully',
  },
})
