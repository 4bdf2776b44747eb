import { Tabs as MantineTabs } from '@mantine/core'
import type { ReactNode } from 'react'
import { CountBadge } from './CountBadge'
import { SelectField } from './SelectField'
import styles from './Tabs.module.css'

interface TabsProps<Value> {
  value: Value
  onChange(value: Value): void
  tabs: readonly { value: Value; label: ReactNode; icon?: ReactNode; count?: number; isNew?: boolean }[]
  /** For many tabs: where a narrow window has no room for them, this select, which has their texts, stands instead. */
  select?: { id: string; label: string }
  /** What the current tab shows. */
  children: ReactNode
}

export function Tabs<Value extends string>({ value, onChange, tabs, select, children }: TabsProps<Value>) {
  return (
    <MantineTabs
      value={value}
      onChange={next => next && onChange(next as Value)}
      classNames={{ list: styles.list, tab: styles.tab, tabLabel: styles.label }}
    >
      {select && (
        <SelectField
          id={select.id}
          aria-label={select.label}
          className={styles.select}
          value={value}
          onChange={onChange}
          choices={tabs.map(({ value: tab, label }) => ({ value: tab, label: String(label) }))}
        />
      )}
      <MantineTabs.List>
        {tabs.map(({ value: tab, label, icon, count, isNew }) => (
          <MantineTabs.Tab key={tab} value={tab}>
            {icon}
            {label}
            <CountBadge count={count} isNew={isNew} isAlways />
          </MantineTabs.Tab>
        ))}
      </MantineTabs.List>
      <MantineTabs.Panel value={value}>{children}</MantineTabs.Panel>
    </MantineTabs>
  )
}
