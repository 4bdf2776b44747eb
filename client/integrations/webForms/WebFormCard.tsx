/*
 * Draws one web form as a card with two faces, figures or address, plus a menu that switches the
 * form on or off, resets its statistics or deletes it. Which face shows is for the parent to
 * decide: the card reports the wish through onShowLink and follows showsLink. The menu's changes
 * go out through save, and the card itself draws what the form prop holds.
 */
import { ActionIcon, Menu } from '@mantine/core'
import {
  IconArrowRight,
  IconChartBar,
  IconDots,
  IconFilter,
  IconLink,
  IconPencil,
  IconPower,
  IconRefresh,
  IconTrash,
} from '@tabler/icons-react'
import { endpoints } from 'client/platform/endpoints'
import { numberText } from 'client/platform/numbers'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { personName } from 'client/record/names'
import { pipelineName, stageOf, stagesAround } from 'client/record/pipelines'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { CopyField } from 'client/ui/CopyField'
import { Ellipsis } from 'client/ui/Ellipsis'
import { useMeant } from 'client/ui/useMeant'
import { observer } from 'mobx-react-lite'
import type { WebFormRow } from 'model/integrations/webFormMethods'
import { displaySimpleDate } from 'model/platform/dates'
import { useState } from 'react'
import { Link } from 'react-router'
import { QrCode } from './QrCode'
import styles from './WebForms.module.css'

interface WebFormCardProps {
  form: WebFormRow
  /** The address stands in place of the figures. */
  showsLink: boolean
  /**
   * Gets the state that is wanted, not a bare toggle: true for the address, false for the figures.
   */
  onShowLink(isWanted: boolean): void
}

export const WebFormCard = observer(function WebFormCard({ form, showsLink, onShowLink }: WebFormCardProps) {
  const { _id, name, active } = form
  // React writes a data- attribute out even for false, as the text "false", and a style that asks
  // for its presence would match. With undefined it is left out, so active forms have no data-off.
  return (
    <li className={styles.card} data-off={!active || undefined}>
      <header className={styles.head}>
        <h2>
          <Ellipsis>{name}</Ellipsis>
        </h2>
        {!active && <span className={styles.off}>{t('webForm.off')}</span>}
        <span className={styles.tools}>
          <ActionIcon
            aria-label={`${t(showsLink ? 'details' : 'form_link')}: ${name}`}
            title={t(showsLink ? 'details' : 'form_link')}
            onClick={() => onShowLink(!showsLink)}
          >
            {showsLink ? <IconChartBar /> : <IconLink />}
          </ActionIcon>
          <ActionIcon
            component={Link}
            to={`/form/edit/${_id}`}
            aria-label={`${t('webForm.edit')}: ${name}`}
            title={t('webForm.edit')}
          >
            <IconPencil />
          </ActionIcon>
          <MoreMenu form={form} />
        </span>
      </header>
      {showsLink ? <Address id={_id} /> : <Figures form={form} />}
    </li>
  )
})

const MoreMenu = observer(function MoreMenu({ form: { _id, name, active } }: Pick<WebFormCardProps, 'form'>) {
  const { save } = useSave()
  // Asked at the click on the switch; unless it says yes, nothing is sent.
  const isMeant = useMeant(active)
  // One state for both questions, so at most one of the dialogs is open; undefined means neither.
  const [asked, setAsked] = useState<'reset' | 'delete'>()
  const close = () => setAsked(undefined)
  // The switch sends the state that the form has now, while the message names the new one: for an
  // active form the call carries 'active' and the message is 'deactivatedForm'. Reset and delete
  // go through a dialog first; the switch acts at once.
  return (
    <>
      <Menu position="bottom-end">
        <Menu.Target>
          <ActionIcon aria-label={`${t('webForm.more')}: ${name}`} title={t('webForm.more')}>
            <IconDots />
          </ActionIcon>
        </Menu.Target>
        <Menu.Dropdown>
          <Menu.Item
            leftSection={<IconPower />}
            onClick={() =>
              isMeant() &&
              save('changeStatus.webForm', [_id, active ? 'active' : 'deactive'], {
                done: active ? 'deactivatedForm' : 'activatedForm',
              })
            }
          >
            {t(active ? 'webForm.turnOff' : 'webForm.turnOn')}
          </Menu.Item>
          <Menu.Item leftSection={<IconRefresh />} onClick={() => setAsked('reset')}>
            {t('webForm.resetStatistics')}
          </Menu.Item>
          <Menu.Item color="red" leftSection={<IconTrash />} onClick={() => setAsked('delete')}>
            {t('settings.delete')}
          </Menu.Item>
        </Menu.Dropdown>
      </Menu>
      <ConfirmDialog
        opened={asked === 'reset'}
        onClose={close}
        title={t('webForm.resetStatistics')}
        name={name}
        confirm={t('webForm.resetStatistics')}
        onConfirm={() => save('resetWebFormStatistica', [_id])}
      >
        {t('webForm.resetStatisticsAbout')}
      </ConfirmDialog>
      <ConfirmDialog
        opened={asked === 'delete'}
        onClose={close}
        title={t('delete_webform_title')}
        name={name}
        onConfirm={() => save('delete.webForm', [_id], { done: 'deleted' })}
      >
        {t('delete_webform')}
      </ConfirmDialog>
    </>
  )
})

/** What it has brought, who made it, and where its deals begin. */
const Figures = observer(function Figures({ form }: Pick<WebFormCardProps, 'form'>) {
  const { leadsCount, seenBy, successfulLeads, openLeads, failedLeads, pipe, line } = form
  const stages = stagesAround('deal', line)
  // Stages up to this index are drawn as passed, the current one included. With line as the third
  // of five stages it is 2, so 0, 1 and 2 are marked and 3 and 4 are not. If line is not among
  // them it is -1, and none is marked.
  const reached = stages.findIndex(({ _id }) => _id === line)
  // The names double as text keys and React keys, and their order is the order on the card.
  // Object.keys gives plain strings, hence the cast where they are read.
  const large = { formsCreatedDeals: leadsCount, formsSeenCount: seenBy } as const
  // An outcome whose count is undefined is left out, but a count of 0 is shown. The test is
  // against undefined because with a bare count && a 0 would be printed alone, without its list
  // item.
  const outcomes = [
    ['good', 'statistics.successful', successfulLeads],
    ['open', 'statistics.open', openLeads],
    ['bad', 'statistics.failed', failedLeads],
  ] as const
  // A row whose fact comes out falsy is dropped together with its label, so no heading stands
  // alone.
  const facts = [
    ['formsCreatedBy', personName(form.author)],
    ['formsRespon', personName(form.respon)],
    ['formsCreatedDate', displaySimpleDate(form.createdAt)],
    ['formsLastEdited', displaySimpleDate(form.updatedAt)],
  ] as const
  return (
    <>
      <div className={styles.figures}>
        <dl className={styles.large}>
          {(Object.keys(large) as (keyof typeof large)[]).map(key => (
            <div key={key}>
              <dt>{t(key)}</dt>
              <dd>{numberText(large[key])}</dd>
            </div>
          ))}
        </dl>
        <ul className={styles.outcomes}>
          {outcomes.map(
            ([state, text, count]) =>
              count !== undefined && (
                <li key={state} data-state={state}>
                  <strong>{numberText(count)}</strong> {t(text)}
                </li>
              ),
          )}
        </ul>
        <dl className={styles.facts}>
          {facts.map(
            ([text, fact]) =>
              fact && (
                <div key={text}>
                  <dt>{t(text)}</dt>
                  <dd>{fact}</dd>
                </div>
              ),
          )}
        </dl>
      </div>
      <footer className={styles.way}>
        <p>
          <IconFilter size={14} aria-hidden />
          <span>{pipelineName('deal', pipe)}</span>
          <IconArrowRight size={14} aria-hidden />
          <span>{stageOf('deal', line)?.name}</span>
        </p>
        <ol aria-hidden>
          {stages.map(({ _id }, index) => (
            <li key={_id} data-passed={index <= reached || undefined} />
          ))}
        </ol>
      </footer>
    </>
  )
})

/** Where people fill it in, and how it comes onto a site. */
const Address = observer(function Address({ id }: { id: string }) {
  const { App_Domain, WebFormService } = endpoints()
  // The one source for the link, the embed code and the QR code, so all three lead to the same
  // form.
  const address = `${WebFormService.Endpoint}/form/${id}`
  // Text for copying, which is not run here. The div carries the form's address, while the script
  // in it comes from App_Domain, a setting apart from the endpoint that serves the form.
  const code = `<div class="tolvanWebForm" data-pd-webforms="${address}"><script src="${App_Domain}/webforms.min.js"></script></div>`
  return (
    <div className={styles.address}>
      <CopyField label={t('form_link')} value={address} />
      <CopyField label={t('form_code_link')} value={code} />
      <QrCode text={address} label={t('form_qr_code')} />
    </div>
  )
})
