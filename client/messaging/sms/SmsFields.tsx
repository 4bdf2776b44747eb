/*
 * The parts from which the SMS dialog and the form on a card are built: template, numbers, text,
 * cost and send button. They keep no state of their own; each takes the same `sms` object from
 * `useSmsForm`, reads from it and writes back into it. So a template or a merge code put into the
 * text also reaches the length shown by the cost line.
 */
import { Textarea } from '@mantine/core'
import { IconSend } from '@tabler/icons-react'
import { CodeButtons } from 'client/messaging/CodeButtons'
import { Receivers } from 'client/messaging/Receivers'
import { useSubscription } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { named } from 'client/record/fields/choices'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { longestSms } from 'model/messaging/sms'
import type { MergeCode } from 'model/platform/mergeCodes'
import styles from './SmsFields.module.css'
import type { OpenSmsForm } from './useSmsForm'

/** As if somebody had typed it, so that Ctrl+Z brings back what stood there. */
function typeOver(field: HTMLTextAreaElement, text: string) {
  // The order counts: `insertText` works on the focused field and replaces what is selected.
  // Without `select` the template would land at the cursor, amid the old text. The browser fires
  // an input event for it, through which the form learns of the new text.
  field.focus()
  field.select()
  document.execCommand('insertText', false, text)
}

/** Puts one of the company's texts into the field, in place of what stood there. */
export const TemplateField = observer(function TemplateField({ sms }: { sms: OpenSmsForm }) {
  const { docs } = useSubscription('smsTemplates')
  return (
    <SelectField
      id="smsTemplate"
      label={t('template')}
      prompt={{ value: '', label: t('template') }}
      choices={docs.map(named)}
      value={sms.template}
      onChange={id => {
        // The choice is stored even when no text follows from it. The prompt has the value '', for
        // which no template is found, so going back to it leaves the written text alone.
        sms.setTemplate(id)
        const text = docs.find(({ _id }) => _id === id)?.text
        // Needs the surrounding form to be mounted with a textarea in it, and takes the first one
        // it finds there.
        if (text) typeOver(sms.form.element.current!.querySelector('textarea')!, text)
      }}
    />
  )
})

export const NumbersField = observer(function NumbersField({ sms }: { sms: OpenSmsForm }) {
  return <Receivers id="tags_sms" receivers={sms.receivers} placeholder={t('sms.add_number')} maxLength={50} />
})

interface TextFieldProps {
  sms: OpenSmsForm
  /** Stand below it, one button each. */
  codes?: readonly MergeCode[]
}

/**
 * Without `codes` no buttons are drawn, as on the card. A picked code is added at the end of the
 * text, not at the cursor.
 */
export const TextField = observer(function TextField({ sms, codes = [] }: TextFieldProps) {
  const { form, field, typed } = sms.form
  return (
    <div className={styles.text}>
      <Textarea
        {...field('text')}
        name="subject_sms"
        label={t('contact.metn')}
        description={`* ${t('sms_utf_text')}`}
        inputWrapperOrder={['label', 'input', 'error', 'description']}
        rows={4}
        resize="vertical"
        maxLength={longestSms}
        data-autofocus
      />
      {codes.length > 0 && (
        <CodeButtons
          codes={codes}
          buttonClass="mergeCode"
          onPick={code => form.setFieldValue('text', typed.text + code)}
        />
      )}
    </div>
  )
})

/** What it costs stands where one sends. */
export const Cost = observer(function Cost({ sms }: { sms: OpenSmsForm }) {
  // `cost` is undefined while the count is under way, and a placeholder stands in for the number.
  const { cost, balance, isTooMuch, form } = sms
  const { length } = form.typed.text
  // `|| undefined` removes `data-wrong` altogether, since React would write a false as the
  // attribute value "false", which a selector on the bare attribute still matches.
  return (
    <p className={styles.cost} aria-live="polite">
      <span>
        {t('sms.symbol_length')}: <b>{length}</b>
        {length === longestSms && ` (${t('sms.symbol_limit')})`}
      </span>
      <span data-wrong={isTooMuch || undefined}>
        {t('sms.total_sms_count')}: {cost ? <b>{numberText(cost.count)}</b> : <span className={styles.counting} />}
      </span>
      <span data-wrong={isTooMuch || undefined}>
        {t('sms.balans')}: <b>{numberText(balance)} SMS</b>
      </span>
    </p>
  )
})

/** With too little left, or without anybody to send to, it says so in place of sending. */
export const SendButton = observer(function SendButton({ sms }: { sms: OpenSmsForm }) {
  // The button is marked as disabled but not given `disabled`, so that it can still take the focus
  // and show the hindrance as its title.
  const { hindrance } = sms
  return (
    <SaveButton
      className="send_sms"
      busy={sms.form.busy}
      leftSection={<IconSend />}
      title={hindrance}
      data-disabled={hindrance ? true : undefined}
      aria-disabled={!!hindrance}
      onClick={sms.send}
    >
      {t('contact.gonder')}
    </SaveButton>
  )
})
