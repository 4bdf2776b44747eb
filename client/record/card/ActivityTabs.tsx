import { t } from 'client/platform/texts'
import { Panel } from 'client/ui/Panel'
import { Tabs } from 'client/ui/Tabs'
import { observer } from 'mobx-react-lite'
import { useRef, useState } from 'react'
import type { CardTab } from './cardSpec'

interface ActivityTabsProps {
  tabs: CardTab[]
  /** The select that stands for the tabs in a narrow window. */
  selectId?: string
}

/** A pane is drawn, and asks for what it shows, when it is first opened. From then on it keeps what is typed there. */
export const ActivityTabs = observer(function ActivityTabs({ tabs, selectId }: ActivityTabsProps) {
  const [chosen, setChosen] = useState<string>()
  const opened = useRef(new Set<string>()).current
  const current = tabs.find(({ pane }) => pane === chosen) ?? tabs[0]
  if (!current) return null
  opened.add(current.pane)
  return (
    <Panel isFlush>
      <Tabs
        value={current.pane}
        onChange={setChosen}
        tabs={tabs.map(({ pane, id, text, icon: Icon, count, isNew }) => ({
          id,
          value: pane,
          label: t(text),
          icon: Icon && <Icon aria-hidden />,
          count,
          isNew,
        }))}
        panelClass={selectId && 'tab_content_show'}
        select={selectId ? { id: selectId, label: t('bolmeni_sec') } : undefined}
      >
        {tabs
          .filter(({ pane }) => opened.has(pane))
          .map(tab => (
            <div key={tab.pane} id={tab.pane} hidden={tab !== current}>
              {tab.draw()}
            </div>
          ))}
      </Tabs>
    </Panel>
  )
})
