/*
 * Describes the form for SMS templates as data, from which `entryForm` builds the dialogs for
 * adding and editing. Both share the schema, the fields and the buttons that insert merge codes
 * into the text; they differ in their ids, titles and server methods.
 */
import { CodeButtons } from 'client/messaging/CodeButtons'
import { entryForm } from 'client/record/entries/EntryForm'
import { longestSms } from 'model/messaging/sms'
import { SmsTemplateEntry } from 'model/messaging/smsMethods'

/** A new template for SMS, or one that is there. */
export const SmsTemplateForm = entryForm({
  schema: SmsTemplateEntry,
  fields: [
    { path: 'name', label: 'templateName', input: { add: 'templateName', edit: 'templateName_edit' }, max: 50 },
    {
      path: 'text',
      label: 'contact.metn',
      input: { add: 'smsText', edit: 'smsText_edit' },
      max: longestSms,
      isLong: true,
    },
  ],
  inserts: { path: 'text', Buttons: ({ onPick }) => <CodeButtons buttonClass="mergeCode" onPick={onPick} /> },
  add: {
    id: 'smsTemplateModal',
    title: 'smsTemplateAdd',
    formClass: 'smsTemplateAdd',
    method: 'addSmsTemplate',
    // A new template goes to the method whole, as its single argument.
    args: template => [template],
    done: 'addedSuccessfully',
  },
  edit: {
    id: 'editSmsTemplateModal',
    title: 'smsTemplateEdit',
    formClass: 'smsTemplateEdit',
    crossId: 'closeTemplate',
    closeId: 'imtina',
    method: 'editSmsTemplate',
    // The id goes first and by itself, and of the entry just the two editable fields follow.
    args: ({ _id, name, text }) => [_id, { name, text }],
    done: 'editedSuccessfully',
  },
})
