/*
 * Gives the provider forms their common page, with the save and delete buttons, the guard for
 * typed values and the hint for a simulated exchange. The provider form owns the record form and
 * passes it in, with its own inputs as children; the page submits it and shows its state. Deleting
 * goes through a save of its own. missingSecret is handed to the record form by each provider, to
 * turn a refused call into a message at a field.
 */
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import type { useRecordForm } from 'client/record/add/useRecordForm'
import { DeleteButton } from 'client/ui/DeleteButton'
import { Hint } from 'client/ui/Hint'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { required } from 'client/ui/required'
import { SaveButton } from 'client/ui/SaveButton'
import type { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import type { ExchangeSettings } from 'model/telephony/exchangeSettings'
import { type SipProvider, sipProviders } from 'model/telephony/telephony'
import type { ReactNode } from 'react'
import styles from './ExchangeForm.module.css'

export interface ProviderFormProps {
  /** Missing until the company has connected it. */
  stored?: ExchangeSettings
}

/** A secret that the back-end has not kept, since it was for another host or user name. */
export const missingSecret =
  (fields: Record<string, TextKey>) =>
  ({ error, reason }: CallError): Record<string, string> | false => {
    // With fields { host: 'host' }, a refusal of 'host' as required finds a label; another reason,
    // or a field that is not listed, finds none and ends in false.
    const label = reason === 'required' ? fields[String(error)] : undefined
    if (!label) return false
    // A refused password belongs to an extension row and has no field of its own, so its message
    // goes to mapping, where the forms read it as isWrong. Any other field keeps its name.
    return { [error === 'password' ? 'mapping' : String(error)]: required(t(label)) }
  }

interface ExchangeFormProps extends ProviderFormProps {
  /**
   * Gives the title and also the id of the form: 'sip1' without its first letter, after
   * 'configureS', makes 'configureSip1'.
   */
  provider: SipProvider
  /**
   * Only what the page itself uses, so that it need not know the fields of any provider.
   */
  form: Pick<ReturnType<typeof useRecordForm>, 'element' | 'isHeld' | 'busy' | 'isTyped' | 'submit'>
  /** There is nothing to save yet. */
  isUnfinished?: boolean
  children: ReactNode
}

/** What the settings of all exchanges share. */
export const ExchangeForm = observer(function ExchangeForm(props: ExchangeFormProps) {
  const { provider, form, stored, isUnfinished = false, children } = props
  // Apart from the form's own submit, because deleting sends no typed values.
  const { save } = useSave()
  return (
    <Page
      title={sipProviders[provider].showName}
      foot={
        (!isUnfinished || stored) && (
          <>
            {!isUnfinished && (
              <SaveButton id="configure" busy={form.busy} onClick={() => form.submit()}>
                {t('configure')}
              </SaveButton>
            )}
            {stored && (
              <DeleteButton
                text={t('delete')}
                disabled={form.busy}
                id="deleteSipConfigModal"
                title={t('sipConfigDeleteTitle')}
                confirmId="deleteSipConfig"
                onConfirm={() => save('delete.sip.settings', [], { done: 'deleted' })}
              >
                {t('deleteQuestion')}
              </DeleteButton>
            )}
          </>
        )
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <Form form={form} id={`configureS${provider.slice(1)}`} className={styles.form}>
        {stored?.isSimulated && (
          <Hint>
            {provider === 'sip2'
              ? t('telephony.simulatedSoftphone')
              : `${t('telephony.simulated')} ${t('telephony.simulatedHow')}`}
          </Hint>
        )}
        {children}
      </Form>
    </Page>
  )
})
