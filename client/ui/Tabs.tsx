import { Tabs as MantineTabs } from '@mantine/core'
import type { ReactNode } from 'react'
import { CountBadge } from './CountBadge'
import { SelectField } from './SelectField'
import styles from './Tabs.module.css'

interface Tab<Value> {
  value: Value
  label: ReactNode
  icon?: ReactNode
  count?: number
  isNew?: boolean
  /** By these, outside scripts and styles know it. */
  id?: string
  className?: string
}

interface TabsProps<Value> {
  value: Value
  onChange(value: Value): void
  tabs: readonly Tab<Value>[]
  /** They stand at the end of the line, and say how the content is shown. */
  tools?: ReactNode
  /** For many tabs: where a narrow window has no room for them, this select, which has their texts, stands instead. */
  select?: { id: string; label: string }
  panelClass?: string
  /** What the current tab shows. */
  children: ReactNode
}

export function Tabs<Value extends string>({
  value,
  onChange,
  tabs,
  select,
  tools,
  panelClass,
  children,
}: TabsProps<Value>) {
  const id = tabs.find(tab => tab.value === value)?.id
  return (
    <MantineTabs
      value={value}
      onChange={next => next && onChange(next as Value)}
      data-fills={!!tools || undefined}
      classNames={{
        root: styles.root,
        panel: styles.panel,
        list: styles.list,
        tab: styles.tab,
        tabLabel: styles.label,
      }}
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
      <div className={styles.head}>
        <MantineTabs.List>
          {tabs.map(({ value: tab, label, icon, count, isNew, ...names }) => (
            <MantineTabs.Tab key={tab} value={tab} {...names}>
              {icon}
              {label}
              <CountBadge count={count} isNew={isNew} isAlways />
            </MantineTabs.Tab>
          ))}
        </MantineTabs.List>
        {tools && <div className={styles.tools}>{tools}</div>}
      </div>
      <MantineTabs.Panel className={panelClass} value={value} {...(id && { 'aria-labelledby': id })}>
        {children}
      </MantineTabs.Panel>
    </MantineTabs>
  )
}
