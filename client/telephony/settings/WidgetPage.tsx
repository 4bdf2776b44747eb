/*
 * Lets a root user set up the callback widget: pages, people, names in three languages, looks,
 * hours and timers. typedOf spreads the stored settings out into one value per input, the record
 * form holds what is typed, and means puts it together again for CallbackForm and the save. Until
 * something is stored, the form starts from defaults and the snippet for the site is left out.
 */
import { Switch, TextInput } from '@mantine/core'
import { isRoot } from 'client/platform/account'
import { useSubscription } from 'client/platform/connection'
import { endpoints } from 'client/platform/endpoints'
import { t } from 'client/platform/texts'
import { textWith } from 'client/platform/textWith'
import { Form } from 'client/record/add/Form'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { RootOnly } from 'client/record/settings/RootOnly'
import { CopyField } from 'client/ui/CopyField'
import columns from 'client/ui/columns.module.css'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { LimitedText } from 'client/ui/LimitedText'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { reminderChoices } from 'client/ui/timeText'
import { observer } from 'mobx-react-lite'
import {
  CallbackForm,
  callNowTimers,
  installSnippet,
  type WidgetSettings,
  widgetColours,
  widgetPositions,
} from 'model/telephony/callbackSettings'
import { Answerers } from './Answerers'
import { HourGrid } from './HourGrid'
import { PageAddresses } from './PageAddresses'
import styles from './WidgetPage.module.css'

/** What visitors of the company's site see who want to be called. */
export const WidgetPage = observer(function WidgetPage() {
  // The check comes before Widget is mounted, so nobody else subscribes to the settings.
  return isRoot() ? <Widget /> : <RootOnly />
})

const Widget = observer(function Widget() {
  const { ready, docs } = useSubscription('companyCallbackSettings')
  // Drawn only once the settings are ready, so that defaults are not shown in place of stored
  // values. If nothing has been saved, docs[0] is undefined and the defaults are right.
  if (ready) return <WidgetForm stored={docs[0]} />
  return (
    <Page title={t('callbackSettings')}>
      <SkeletonRows count={8} />
    </Page>
  )
})

/**
 * The shape of the form, whose opposite is means in WidgetForm. A nested field that is taken apart
 * here has to be put together there, or it is saved under the wrong name.
 */
const typedOf = (stored?: WidgetSettings) => {
  // The defaults stand in for undefined only. One empty address gives PageAddresses its first row,
  // and an empty schedule leaves every box of HourGrid without a tick.
  const {
    widgetHeader,
    assigned = [],
    pageUrls = [''],
    schedule = {},
    callNowTimer = 30,
    remindTime = '',
  } = stored ?? {}
  // The inputs work with plain values: assigned [{ userId: 'u1' }] becomes ['u1'], and a timer of
  // 30 becomes '30', because the choices of the selects are text. A number here would match none
  // of them.
  return {
    pageUrls,
    schedule,
    assigned: assigned.map(({ userId }) => userId),
    az: widgetHeader?.az ?? '',
    en: widgetHeader?.en ?? '',
    ru: widgetHeader?.ru ?? '',
    mainColor: stored?.mainColor ?? widgetColours.main,
    fontColor: stored?.fontColor ?? widgetColours.font,
    widgetPosition: stored?.widgetPosition ?? '',
    active: stored?.active ?? false,
    callNowTimer: `${callNowTimer}`,
    remindTime: `${remindTime}`,
  }
}

/**
 * For each language the form field, the label and the id of the input. The first must be a key of
 * what typedOf returns, since it is passed to form.field.
 */
const names = [
  ['az', 'inAzerbaijani', 'representativeNameAz'],
  ['en', 'inEnglish', 'representativeNameEn'],
  ['ru', 'inRussian', 'representativeNameRu'],
] as const

const WidgetForm = observer(function WidgetForm({ stored }: { stored: WidgetSettings | undefined }) {
  // Unlike in the exchange forms, the start is not held in state but worked out from the stored
  // settings at each render, so the record form is handed a changed document too.
  const form = useRecordForm({
    start: typedOf(stored),
    onFollow: () => {},
    schema: CallbackForm,
    // The three names go back under widgetHeader, and ['u1'] becomes [{ userId: 'u1' }] again. All
    // other fields, the two times among them, pass on as they stand in the form.
    means: ({ az, en, ru, assigned, ...others }) => ({
      ...others,
      widgetHeader: { az, en, ru },
      assigned: assigned.map(userId => ({ userId })),
    }),
    wrong: {
      // One message for the whole list, whichever address is wrong; PageAddresses picks the rows
      // that show it.
      pageUrls: () => t('pageUrlHelpText'),
      assigned: () => t('fieldRequired'),
      // HourGrid shows this around the whole table, not at a single day.
      schedule: () => t('chooseWorkingHours'),
    },
    method: 'save.callbackSettings',
    // The whole settings are the one argument of the call.
    args: settings => [settings],
    done: 'savedSuccessfully',
  })
  // The snippet needs the widgetId, which comes from the stored document. A colour input shows
  // only a swatch, so the typed code is drawn over it as a section, which lets clicks through to
  // the input. The switch is wired by hand because it takes checked and not a value.
  return (
    <Page
      title={t('callbackSettings')}
      foot={
        <SaveButton id="configure" busy={form.busy} onClick={() => form.submit()}>
          {t('configure')}
        </SaveButton>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      {stored && (
        <div className={styles.install}>
          <p>
            {textWith('callbackWidgetMessage', { code: <code>{'</head>'}</code> })} {t('callbackWidgetLangMessage')}
          </p>
          <CopyField
            aria-label={t('callbackSettings')}
            value={installSnippet(endpoints().App_Domain, stored.widgetId)}
            copyId="copySnippet"
          />
        </div>
      )}
      <Form form={form} id="configureCallbackSettings" className={columns.columns}>
        <div className={columns.column}>
          <PageAddresses {...form.field('pageUrls')} />
          <Answerers {...form.field('assigned')} />
          <Panel title={t('representativeName')}>
            <div className={styles.fields}>
              {names.map(([language, label, id]) => (
                <LimitedText key={id} id={id} label={t(label)} maxLength={90} {...form.field(language)} />
              ))}
            </div>
          </Panel>
          <Panel title={t('widgetStyle')}>
            <div className={styles.fields}>
              {(['mainColor', 'fontColor'] as const).map(name => (
                <TextInput
                  key={name}
                  type="color"
                  id={name}
                  label={t(name)}
                  classNames={{ input: styles.swatch, section: styles.code }}
                  rightSection={form.typed[name]}
                  rightSectionWidth="calc(100% - var(--control-medium) - 8px)"
                  rightSectionPointerEvents="none"
                  {...form.field(name)}
                />
              ))}
              <SelectField
                id="widgetPosition"
                label={t('widgetPosition')}
                prompt={{ value: '', label: t('chooseOne') }}
                choices={widgetPositions.map(value => ({ value, label: t(value) }))}
                {...form.field('widgetPosition')}
              />
            </div>
          </Panel>
        </div>
        <div className={columns.column}>
          <HourGrid {...form.field('schedule')} />
          <SelectField
            id="callNowWait"
            label={`${t('callNowTimeToWait')} (${t('inSeconds')})`}
            choices={callNowTimers.map(seconds => ({ value: `${seconds}`, label: `${seconds}` }))}
            {...form.field('callNowTimer')}
          />
          <SelectField
            id="selectReminder"
            label={t('remindTimeBeforeCall')}
            prompt={{ value: '', label: t('noReminder') }}
            choices={reminderChoices()}
            {...form.field('remindTime')}
          />
          <Switch
            id="callbackActive"
            label={t('product.statusActive')}
            checked={form.typed.active}
            onChange={({ currentTarget: { checked } }) => form.form.setFieldValue('active', checked)}
          />
        </div>
      </Form>
    </Page>
  )
})
