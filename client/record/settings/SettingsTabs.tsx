import { go, route } from 'client/platform/route'
import { type TextKey, t } from 'client/platform/texts'
import { TabsName } from 'client/ui/LeaveGuard'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import type { ComponentType } from 'react'
import { Link } from 'react-router'
import styles from './SettingsTabs.module.css'

export interface SettingsTab {
  /** What the address calls it. */
  path: string
  /** The id of its header, where that is another one. */
  id?: string
  label: TextKey
  /** A whole page, with its own head. */
  Page: ComponentType
}

interface SettingsTabsProps {
  title: TextKey
  tabs: readonly SettingsTab[]
  /** The part of the address that says which one is shown. */
  by?: 'path' | 'tab'
}

/** Several settings under one address, which alone says which of them is shown: the first, unless it names another. */
export const SettingsTabs = observer(function SettingsTabs({ title, tabs, by = 'path' }: SettingsTabsProps) {
  const wanted = route.query.get(by)
  const current = tabs.find(({ path }) => path === wanted) ?? tabs[0]!
  const address = (path: string) => `${route.path}?${by}=${path}`
  return (
    <div className={styles.settings}>
      <div className={styles.side}>
        <p className={styles.title}>{t(title)}</p>
        <nav aria-label={t(title)}>
          <ul className={styles.tabs}>
            {tabs.map(({ path, id = path, label }) => (
              <li key={path} id={id} className={`selectedTabSet ${path === current.path ? 'active' : ''}`}>
                <Link
                  to={address(path)}
                  className={styles.tab}
                  aria-current={path === current.path ? 'page' : undefined}
                >
                  {t(label)}
                </Link>
              </li>
            ))}
          </ul>
        </nav>
        <SelectField
          className={styles.select}
          aria-label={t(title)}
          value={current.path}
          onChange={path => go(address(path))}
          choices={tabs.map(({ path, label }) => ({ value: path, label: t(label) }))}
        />
      </div>
      <TabsName value={by}>
        <current.Page key={current.path} />
      </TabsName>
    </div>
  )
})
