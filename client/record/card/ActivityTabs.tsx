import { t } from 'client/platform/texts'
import { Panel } from 'client/ui/Panel'
import { Tabs } from 'client/ui/Tabs'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import type { CardTab } from './openCard'

/** What has gathered around a record. Only the pane that is in view is drawn, and asks for what it shows. */
export const ActivityTabs = observer(function ActivityTabs({ tabs }: { tabs: CardTab[] }) {
  const [chosen, setChosen] = useState<string>()
  const current = tabs.find(({ pane }) => pane === chosen) ?? tabs[0]
  if (!current) return null
  return (
    <Panel isFlush>
      <Tabs
        value={current.pane}
        onChange={setChosen}
        tabs={tabs.map(({ pane, text, count }) => ({ value: pane, label: t(text), count }))}
        select={{ id: 'tabs_phone', label: t('bolmeni_sec') }}
      >
        <div id={current.pane}>{current.draw()}</div>
      </Tabs>
    </Panel>
  )
})
