import { useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import type { DealCustomers } from 'client/record/card/cardSpec'
import { useCustomFields } from 'client/record/customFields'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { ownCurrency } from 'client/record/names'
import { newPayment, newPaymentOf, newRequestOf, PaymentForm, wrongPayment } from 'client/record/payment/paymentForm'
import { addTags, tagIdsOf } from 'client/record/tags'
import { dateText, dayOf } from 'client/ui/dateText'
import { NewDeal } from 'model/deals/newDeal'
import { NewOffer } from 'model/deals/offerMethods'
import { readAmount } from 'model/platform/prices'
import { clean } from 'model/platform/schema'
import { type CustomFieldForm, newCustomFieldForm, valuesForAdd } from 'model/record/customFieldValues'
import type { TagRecord } from 'model/record/dictionaries'
import { recordKinds } from 'model/record/recordKinds'
import { useRef, useState } from 'react'
import { newOffer, offerOf } from './offers/typedOffer'

/** The fields of the offer stand beside those of the deal: both have the same currency. So do those of the payment. */
const NewDealForm = NewDeal.extend({
  ...NewOffer.pick({ name: true, startDate: true, validDate: true, products: true, note: true }).shape,
  ...PaymentForm.shape,
})

const emptyForm = ({ contact, company }: DealCustomers) => ({
  ...newOffer(''),
  ...newPayment(),
  leadname: '',
  date: dateText(new Date()),
  contactSource: 'none',
  line: '',
  lead_perc: '',
  budget: '',
  contacts: (contact ?? null) as PickedRecord | null,
  company: (company ?? null) as PickedRecord | null,
  voen: '',
  groupId: 'none',
  tags: [] as string[],
  responsibleUser: login.userId ?? '',
  createdAt: '',
  customFields: {} as CustomFieldForm,
})

/** The company may arrive after the form has opened: its currency counts until somebody chooses another one. */
const withCurrency = (typed: ReturnType<typeof emptyForm>) => ({ ...typed, currency: typed.currency || ownCurrency() })

/** The choice is kept on this device. */
const offerChoice = 'leadCreateWithOffer'

/** The form for a new deal, with an offer or without. `firstStage` counts until somebody chooses another one. */
export function useDealForm(customers: DealCustomers, firstStage: string) {
  const [withOffer, setWithOffer] = useState(() => localStorage.getItem(offerChoice) === 'true')
  const tags = useSubscription('tags')
  const { ready, definitions } = useCustomFields('deal')
  const newTags = useRef<TagRecord[]>([])
  const isWon = useRef(false)
  const withPreset = (typed: CustomFieldForm) => ({ ...newCustomFieldForm(definitions), ...typed })

  const { form, submit, ...open } = useRecordForm({
    start: emptyForm(customers),
    schema: NewDealForm,
    means(values) {
      const typed = withCurrency(values)
      const chosen = tagIdsOf(typed.tags)
      newTags.current = chosen.newTags
      return {
        ...typed,
        ...newPaymentOf(typed, typed.currency),
        // What was typed into an offer that is not wanted any more can be no fault.
        ...offerOf(withOffer ? typed : newOffer(typed.currency)),
        line: typed.line || firstStage,
        date: dayOf(typed.date),
        lead_perc: typed.lead_perc.trim() ? readAmount(typed.lead_perc) : undefined,
        budget: withOffer || !typed.budget.trim() ? 0 : readAmount(typed.budget),
        contacts: typed.contacts?.id,
        company: typed.company?.id,
        tagIds: chosen.tagIds,
        createdAt: dayOf(typed.createdAt) ?? undefined,
        customFields: valuesForAdd(definitions, withPreset(typed.customFields)),
        status: isWon.current || null,
      }
    },
    wrong: {
      leadname: () => t('company.ad_bos_ola_bilmez'),
      contactSource: () => t('contact.menbeyi_sec'),
      line: () => t('chooseStage'),
      date: () => t('validationErrors.invalidDate', { name: t('lead.gozlenilen_tarix') }),
      createdAt: () => t('validationErrors.invalidDate', { name: t('formsCreatedDate') }),
      budget: () => t('validationErrors.invalidAmount'),
      lead_perc: () => t('percentWrong'),
      startDate: () => t('validationErrors.invalidDate', { name: t('startDate') }),
      validDate: () => t('validationErrors.invalidDate', { name: t('offer_end_date') }),
      ...wrongPayment,
    },
    method: 'addLead',
    nameField: 'leadname',
    args(record): [NewDeal, NewOffer?] {
      const typed = withCurrency(form.getValues())
      const paymentLink = newRequestOf(record._id, typed, typed.currency)
      const deal = clean(NewDeal, { ...record, paymentLink })
      // Its id is that of the deal, so that both are known again when the form is sent twice.
      return withOffer ? [deal, clean(NewOffer, { ...record, lead: record._id })] : [deal]
    },
    done: 'lead.sozlesme_elave_olundu',
    onSaved({ record, staysOpen }) {
      void addTags(newTags.current)
      if (!staysOpen) return void go(recordKinds.deal.path + record._id)
      // The next deal is somebody else's.
      form.setValues(emptyForm({}))
      form.resetDirty()
      open.element.current?.querySelector('input')?.focus()
    },
  })

  return {
    ...open,
    typed: withCurrency(open.typed),
    /** Before, the deal would lack the company's own fields, and known tags would be made twice. */
    ready: ready && tags.ready,
    definitions,
    customFields: withPreset(open.typed.customFields),
    line: open.typed.line || firstStage,
    withOffer,
    chooseOffer(isWanted: boolean) {
      localStorage.setItem(offerChoice, String(isWanted))
      setWithOffer(isWanted)
    },
    set: form.setFieldValue,
    add(how: 'open' | 'continue' | 'won') {
      isWon.current = how === 'won'
      return submit(how === 'continue')
    },
  }
}
export type OpenDealForm = ReturnType<typeof useDealForm>
