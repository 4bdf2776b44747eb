/*
 * Edits the connection to the sip3 exchange, its extensions and, folded away, a database and a
 * file service that may both be left out. typedSettings lays the stored document out flat, one
 * value per input, and settingsOf builds the nested settings from it again for saving. Each of the
 * three secrets is tied to the host and to its own user name. When exchangeErrorKey gives a text
 * for the connection result, it stands above the fields.
 */
import { Switch, TextInput, UnstyledButton } from '@mantine/core'
import { useSubscription } from 'client/platform/connection'
import { type TextKey, t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Hint } from 'client/ui/Hint'
import { Panel } from 'client/ui/Panel'
import { SecretField } from 'client/ui/SecretField'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { YeastarSettings } from 'model/telephony/exchangeSettings'
import { exchangeErrorKey } from 'model/telephony/telephony'
import { useState } from 'react'
import { ExchangeError } from '../ExchangeError'
import { ExchangeForm, missingSecret, type ProviderFormProps } from './ExchangeForm'
import { ExtensionRows, filledRows, typedRows } from './ExtensionRows'
import styles from './YeastarForm.module.css'

/**
 * Apart from moreLabels because missingSecret gets only these: a refused asteriskPassword becomes
 * a message at its input, while a refusal that names a field of the fold is not taken up there.
 */
const labels = {
  yeastarHost: 'yeastarHost',
  asteriskPort: 'asteriskPort',
  asteriskUsername: 'asteriskUsername',
  asteriskPassword: 'asteriskPassword',
} as const
/**
 * The keys are the names of fields in the fold and serve twice: as labels for the record form, and
 * as the list of errors that open the fold.
 */
const moreLabels = {
  databaseDetails_user: 'databaseUsername',
  databaseDetails_name: 'databaseName',
  databaseDetails_port: 'databasePort',
  ftpDetails_username: 'ftpUsername',
  ftpDetails_dir: 'ftpFolderUrl',
  ftpDetails_port: 'ftpPort',
} as const

/** Where nobody says another one. */
const usualPort = '5038'
/**
 * Text, because the select compares text. The first one is also what typedSettings starts with
 * when no time is stored.
 */
const waitingTimes = ['3', '4', '5', '6', '7', '8', '9', '10']

/** The fields of a service that may stay away as a whole. */
const partOf = (part: Record<string, string>) => (Object.values(part).some(text => text.trim()) ? part : undefined)

/** The settings as the form holds them. Secrets are typed anew. */
function typedSettings(stored: ProviderFormProps['stored']) {
  // A missing document gives an empty server and undefined parts, which the lines below turn into
  // blanks.
  const { server = '', sipRegistrar, databaseDetails, ftpDetails, additionalParams } = stored ?? {}
  // An underscore joins a part to its field: databaseDetails.port becomes databaseDetails_port.
  // That port is made into text for its input, and the blank inside the template keeps a missing
  // one from turning into the word 'undefined'.
  return {
    yeastarHost: server,
    asteriskPassword: '',
    mapping: typedRows(stored),
    asteriskPort: sipRegistrar?.port ?? '',
    asteriskUsername: sipRegistrar?.apiusername ?? '',
    databaseDetails_user: databaseDetails?.user ?? '',
    databaseDetails_password: '',
    databaseDetails_name: databaseDetails?.name ?? '',
    databaseDetails_port: `${databaseDetails?.port ?? ''}`,
    realTime: additionalParams?.realTime ?? false,
    timeToWait: `${additionalParams?.timeToWait ?? 3}`,
    ftpDetails_username: ftpDetails?.username ?? '',
    ftpDetails_password: '',
    ftpDetails_dir: ftpDetails?.dir ?? '',
    ftpDetails_port: ftpDetails?.port ?? '',
  }
}
/**
 * Derived from the function, so a field added there is known to settingsOf and line at once.
 */
type TypedSettings = ReturnType<typeof typedSettings>

/**
 * The spread must come first, so that the trimmed port and the filled rows replace the typed ones.
 * A blank port becomes '5038', and ' 5060 ' becomes '5060'. A service with four blank texts
 * becomes undefined and so stays away; one with only the port '21' goes along whole, its other
 * three texts empty. The flat fields stay beside the parts built from them.
 */
const settingsOf = (typed: TypedSettings) => ({
  ...typed,
  asteriskPort: typed.asteriskPort.trim() || usualPort,
  mapping: filledRows(typed.mapping),
  additionalParams: { realTime: typed.realTime, timeToWait: typed.timeToWait },
  databaseDetails: partOf({
    user: typed.databaseDetails_user,
    password: typed.databaseDetails_password,
    name: typed.databaseDetails_name,
    port: typed.databaseDetails_port,
  }),
  ftpDetails: partOf({
    username: typed.ftpDetails_username,
    password: typed.ftpDetails_password,
    dir: typed.ftpDetails_dir,
    port: typed.ftpDetails_port,
  }),
})

export const YeastarForm = observer(function YeastarForm({ stored }: ProviderFormProps) {
  // Held from the first render on, so that later changes of the stored document do not shift the
  // start, and a blank first row keeps its id.
  const [start] = useState(() => typedSettings(stored))
  // The labels cover the main and the folded fields together, but only the main ones are used to
  // read a refusal.
  const form = useRecordForm({
    start,
    schema: YeastarSettings,
    means: settingsOf,
    labels: { ...labels, ...moreLabels },
    refused: missingSecret(labels),
    method: 'configure.yeastar.settings',
    args: settings => [settings],
    done: 'saved',
  })
  // Only what the user last chose. An error in the fold holds it open whatever stands here, so
  // pressing the button then closes nothing until the error is gone.
  const [isUnfolded, setUnfolded] = useState(false)
  // Nobody finds a fault that is folded away.
  const isOpen = isUnfolded || Object.keys(moreLabels).some(name => form.form.errors[name])
  const { yeastarHost, asteriskUsername, databaseDetails_user, ftpDetails_username, mapping, realTime } = form.typed
  // Another host puts all three secrets elsewhere, another user name only its own. With host 'a'
  // and ftp user 'f' stored, typing 'g' as the ftp user asks for the ftp password alone. With
  // nothing stored it is true.
  const isElsewhere = (user: string, storedUser?: string) =>
    yeastarHost.trim() !== stored?.server || user.trim() !== storedUser
  // A hook, so it has to run at each render and before any return. As long as there is no document
  // the result is undefined, which exchangeErrorKey has to accept.
  const problem = exchangeErrorKey(useSubscription('companyAmiConnection').docs[0]?.connectionResult)

  // A plain function that returns an element. As a component defined in here it would be a new
  // type at each render, and React would mount the input again and drop the focus while typing.
  // The id and the field are given apart, as they can differ: 'ftpFolderUrl' edits ftpDetails_dir.
  const line = (id: string, name: keyof TypedSettings, label: TextKey, placeholder?: string, required = false) => (
    <TextInput
      id={id}
      label={t(label)}
      placeholder={placeholder}
      required={required}
      autoComplete="off"
      {...form.field(name)}
    />
  )
  // The ports and the database name shown as placeholders are not values. Only a blank
  // asteriskPort is replaced, in settingsOf; the others are passed on blank. The fold is hidden
  // and not removed, so its inputs stay mounted while it is closed.
  return (
    <ExchangeForm provider="sip3" form={form} stored={stored}>
      {problem && <ExchangeError text={problem} />}
      <FieldGrid>
        {line('yeastarHost', 'yeastarHost', 'yeastarHost', undefined, true)}
        {line('asteriskPort', 'asteriskPort', 'asteriskPort', usualPort)}
        {line('asteriskUsername', 'asteriskUsername', 'asteriskUsername', undefined, true)}
        <SecretField
          id="asteriskPassword"
          label={t('asteriskPassword')}
          required
          isStored={stored?.sipRegistrar?.apisecret !== undefined}
          isElsewhere={isElsewhere(asteriskUsername, stored?.sipRegistrar?.apiusername)}
          {...form.field('asteriskPassword')}
        />
      </FieldGrid>
      <ExtensionRows
        rows={mapping}
        onChange={rows => form.form.setFieldValue('mapping', rows)}
        isWrong={!!form.form.errors.mapping}
        columns={['mobile', 'autoTransfer']}
      />
      <Hint>{t('telephony.exchangeNotUsed')}</Hint>
      <div>
        <UnstyledButton
          id="checkAdvanced"
          className={styles.more}
          aria-expanded={isOpen}
          onClick={() => setUnfolded(!isOpen)}
        >
          {t(isOpen ? 'hideAdvancedSettings' : 'advancedSettings')}
        </UnstyledButton>
      </div>
      <div id="additionalParams" className={styles.advanced} hidden={!isOpen}>
        <Panel title={t('databaseParams')}>
          <p className={styles.about}>{t('toViewAndSearchCdr')}</p>
          <FieldGrid>
            {line('databaseUsername', 'databaseDetails_user', 'databaseUsername')}
            <SecretField
              id="databasePassword"
              label={t('databasePassword')}
              isStored={stored?.databaseDetails?.password !== undefined}
              isElsewhere={isElsewhere(databaseDetails_user, stored?.databaseDetails?.user)}
              {...form.field('databaseDetails_password')}
            />
            {line('databaseName', 'databaseDetails_name', 'databaseName', 'cdr')}
            {line('databasePort', 'databaseDetails_port', 'databasePort', '3306')}
          </FieldGrid>
          <Switch
            id="realTimeDataFetch"
            className={styles.switch}
            label={t('realTimeDataFetch')}
            checked={realTime}
            onChange={event => form.form.setFieldValue('realTime', event.currentTarget.checked)}
          />
        </Panel>
        <Panel title={t('transferParameters')}>
          <FieldGrid>
            <SelectField
              id="selectAutoTransferTime"
              label={`${t('timeWaitBeforeTransfer')} (${t('inSeconds')})`}
              choices={waitingTimes.map(value => ({ value, label: value }))}
              {...form.field('timeToWait')}
            />
          </FieldGrid>
        </Panel>
        <Panel title={t('ftpFileSharing')}>
          <FieldGrid>
            {line('ftpUsername', 'ftpDetails_username', 'ftpUsername')}
            <SecretField
              id="ftpPassword"
              label={t('ftpPassword')}
              isStored={stored?.ftpDetails?.password !== undefined}
              isElsewhere={isElsewhere(ftpDetails_username, stored?.ftpDetails?.username)}
              {...form.field('ftpDetails_password')}
            />
            {line('ftpFolderUrl', 'ftpDetails_dir', 'ftpFolderUrl', 'ftp_media/mmc/autorecords/')}
            {line('ftpPort', 'ftpDetails_port', 'ftpPort', '21')}
          </FieldGrid>
        </Panel>
      </div>
    </ExchangeForm>
  )
})
