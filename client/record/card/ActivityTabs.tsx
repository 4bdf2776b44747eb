import { useEntryChoice } from 'client/platform/entryState'
import { t } from 'client/platform/texts'
import { Panel } from 'client/ui/Panel'
import { Tabs } from 'client/ui/Tabs'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import type { CardTab } from './cardSpec'

interface ActivityTabsProps {
  tabs: CardTab[]
  /** The select that stands for the tabs in a narrow window. */
  selectId?: string
}

/** A pane is drawn, and asks for what it shows, when it is first opened. From then on it keeps what is typed there. */
export const ActivityTabs = observer(function ActivityTabs({ tabs, selectId }: ActivityTabsProps) {
  const [chosen, choose] = useEntryChoice(selectId ?? 'actions', '')
  const opened = useRef(new Set<string>()).current
  const current = tabs.find(({ paneId }) => paneId === chosen) ?? tabs[0]
  if (!current) return null
  opened.add(current.paneId)
  return (
    <Panel isFlush>
      <Tabs
        value={current.paneId}
        onChange={choose}
        tabs={tabs.map(({ paneId, tabId, text, icon: Icon, count, isNew }) => ({
          id: tabId,
          value: paneId,
          label: t(text),
          icon: Icon && <Icon aria-hidden />,
          count,
          isNew,
        }))}
        panelClass={selectId && 'tab_content_show'}
        select={selectId ? { id: selectId, label: t('bolmeni_sec') } : undefined}
      >
        {tabs
          .filter(({ paneId }) => opened.has(paneId))
          .map(tab => (
            <div key={tab.paneId} id={tab.paneId} hidden={tab !== current}>
              {tab.draw()}
            </div>
          ))}
      </Tabs>
    </Panel>
  )
})
