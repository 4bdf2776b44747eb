import { now } from 'client/platform/clock'
import { canEdit, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { asksForChance } from 'client/record/pipelines'
import { isOpen } from 'client/staged/facts'
import { NowPanel } from 'client/staged/NowPanel'
import { PercentField } from 'client/staged/PercentField'
import { StageField } from 'client/staged/StageField'
import { DateField } from 'client/ui/DateField'
import { dateText, hasOwnDateField, isWrongDate } from 'client/ui/dateText'
import { Properties, Property } from 'client/ui/Properties'
import { useLastChoice } from 'client/ui/useLastChoice'
import { observer } from 'mobx-react-lite'
import type { OpenDeal } from 'model/deals/dealCard'
import { displaySimpleDate, readDate } from 'model/platform/dates'
import { daysBetween } from 'model/staged/staged'
import { useState } from 'react'
import { DealRemains } from './DealRemains'

/** Where the deal stands. Each field is saved as soon as it is changed. */
export const DealNowPanel = observer(function DealNowPanel({ deal }: { deal: OpenDeal }) {
  const { line = '', createdAt, endDay } = deal
  return (
    <NowPanel>
      <Properties>
        {canSee('deals', 'line') && (
          <Property label={t('lead.qif_merhele')}>
            <StageField kind="deal" record={deal} />
          </Property>
        )}
        {canSee('deals', 'date') && (
          <Property label={t('lead.gozlenilen_tarix')}>
            <div id="dataLead" className="expectedCloseDateWrapper">
              <ExpectedDate deal={deal} />
            </div>
          </Property>
        )}
        {asksForChance(line) && canSee('deals', 'lead_perc') && (
          <Property label={t('lead.sozlesme_ehtimali')}>
            <PercentField
              kind="deal"
              id={deal._id}
              percent={deal.lead_perc}
              method="editLeadPerc"
              texts={{ label: 'lead.sozlesme_ehtimali', done: 'lead.ehtimal_redacte_edildi' }}
            />
          </Property>
        )}
        {/* Whoever may not see the status does not learn whether it is still open. */}
        {canSee('deals', 'status') && isOpen(deal)
          ? createdAt && (
              <Property label={t('lead.sozlesmenin_muddeti')}>
                {t('day', { count: daysBetween(createdAt, now()) })}
              </Property>
            )
          : endDay && <Property label={t('lead.sozlesmenin_bitdiyi_muddet')}>{displaySimpleDate(endDay)}</Property>}
      </Properties>
      {deal.status === true && !deal.hasProject && canSee('deals', 'paid') && <p>{t('lead.paidThroughProject')}</p>}
      {/* Whoever has won it by mistake would leave a customer who owes. */}
      {deal.status !== true && deal.project_id && canSee('deals', 'status') && <DealRemains ids={[deal._id]} />}
    </NowPanel>
  )
})

const ExpectedDate = observer(function ExpectedDate({ deal }: { deal: OpenDeal }) {
  const stored = dateText(deal.date)
  /** Only until it is saved: after that the field follows what colleagues do. */
  const [typed, setTyped] = useState<string>()
  const { save } = useSave()
  const { choose } = useLastChoice(stored, text =>
    save('editLeadDate', [deal._id, readDate(text.trim()) ?? null], {
      done: 'lead.gozlenilen_bitme_tarixi_redacte_edildi',
    }),
  )

  async function keep(text = typed) {
    if (text === undefined || isWrongDate(text)) return
    await choose(text)
    setTyped(now => (now === text ? undefined : now))
  }
  return (
    <DateField
      id="lead_date"
      aria-label={t('lead.gozlenilen_tarix')}
      disabled={!canEdit('deals', 'date')}
      value={typed ?? stored}
      onChange={text => {
        setTyped(text)
        // A phone's own field has a date after each digit of the year.
        if (text && !hasOwnDateField) void keep(text)
      }}
      onBlurCapture={() => keep()}
    />
  )
})
