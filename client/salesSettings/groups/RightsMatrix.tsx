/*
 * Draws the access rights of a group as a table of checkboxes and reports each change upwards; it
 * stores no rights itself. The parent passes the merged rows and the unsaved part of them, and a
 * tick goes back as an entry for its section, from which the parent works out new rows. Flags are
 * the numbers 0 and 1. Enter is caught once on the table and acts only when it comes from an
 * input, so pressing it on the button that opens a section doesn't save. The only state here is
 * which section is open.
 */
import { Checkbox } from '@mantine/core'
import { IconChevronRight } from '@tabler/icons-react'
import { hasText, t, textOf } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { GroupAccessEntry } from 'model/accounts/groupAccess'
import { customFieldRight } from 'model/accounts/rights'
import type { CustomFieldSettings } from 'model/record/customFields'
import type { KindFacts } from 'model/record/kindFacts'
import { kindOfAccess, ownFieldsOfAccess } from 'model/salesSettings/accessRows'
import { Fragment, useState } from 'react'
import styles from './RightsMatrix.module.css'

/** Those that most sections have stand in columns; the others are written out. */
const columns = ['show', 'board', 'add', 'edit', 'delete', 'export', 'import']

interface RightsMatrixProps {
  rows: readonly GroupAccessEntry[]
  /** What is not saved yet, which gets a dot. */
  changes: readonly GroupAccessEntry[]
  /**
   * Needed for labels only: the rights of these fields are keyed by customFieldRight(_id), which
   * has no text to look up.
   */
  ownFields: readonly CustomFieldSettings[]
  /** The flags that somebody has just set. */
  onChange(changed: GroupAccessEntry): void
  /** Enter on a right saves, as in any field of a form. */
  onEnter(): void
}

/** A line for each section, a column for each action; a line opens to its fields. */
export const RightsMatrix = observer(function RightsMatrix(props: RightsMatrixProps) {
  const { rows, changes, ownFields, onChange, onEnter } = props
  // The type of the open section, so at most one is open at a time; clicking the open one sets it
  // back to undefined.
  const [open, setOpen] = useState<string>()
  return (
    <table
      className={styles.matrix}
      aria-label={t('group_access_fields_table')}
      onKeyDown={({ key, target }) => key === 'Enter' && target instanceof HTMLInputElement && onEnter()}
    >
      <thead>
        <tr>
          <th scope="col">{t('field_access')}</th>
          <th scope="col" className={styles.all}>
            {t('field_active')}
          </th>
          {columns.map(action => (
            <th key={action} scope="col" className={styles.tick}>
              {labelOf(action)}
            </th>
          ))}
          <th scope="col">{t('all_properties')}</th>
        </tr>
      </thead>
      <tbody>
        {rows.map(row => (
          <Section
            key={row.type}
            row={row}
            changed={changes.find(({ type }) => type === row.type)}
            names={namesIn(row.type, ownFields)}
            isOpen={open === row.type}
            onOpen={() => setOpen(open === row.type ? undefined : row.type)}
            onChange={onChange}
          />
        ))}
      </tbody>
    </table>
  )
})

/** What is not among the texts of all: the company's own fields, and the columns of kinds with texts of their own. */
function namesIn(type: string, ownFields: readonly CustomFieldSettings[]): Record<string, string> {
  // An access type without a kind falls back to an empty object, and then only the company's own
  // fields can add names.
  const { texts, columns }: Partial<KindFacts> = kindOfAccess(type) ?? {}
  // Later spreads win where keys meet, so the name of an own field would replace a column title
  // with the same key.
  return {
    ...(texts && { [type]: textOf(`${texts}.title`) }),
    ...(texts && Object.fromEntries(columns?.map(({ field, title }) => [field, textOf(title)]) ?? [])),
    ...Object.fromEntries(ownFieldsOfAccess(ownFields, type).map(({ _id, name }) => [customFieldRight(_id), name])),
  }
}

/**
 * Texts for rights are kept under the key with an underscore in front: 'show' is looked up as
 * '_show'. A key without a text is shown as it is.
 */
const labelOf = (key: string) => (hasText(`_${key}`) ? textOf(`_${key}`) : key)

interface SectionProps {
  row: GroupAccessEntry
  /**
   * The unsaved flags of this section, or undefined when it has none. A key found in it gives its
   * checkbox the changed style, even when its value is 0.
   */
  changed?: GroupAccessEntry
  /**
   * Labels by right key, and for some sections also by the section's own type; what is not in it
   * falls back to labelOf.
   */
  names: Record<string, string>
  isOpen: boolean
  onOpen(): void
  onChange(changed: GroupAccessEntry): void
}

/**
 * Gives one table row, and a second one below it while open. Ticking one box sends an entry with
 * that single flag and both parts otherwise empty, so the other flags of the section are not
 * touched.
 */
const Section = observer(function Section({ row, changed, names, isOpen, onOpen, onChange }: SectionProps) {
  const { _id, type, actions, fields = {} } = row
  const fieldKeys = Object.keys(fields)
  // One action outside the columns is enough to write out all actions of the section in a single
  // wide cell. With show and add alone they stand in their columns; with show and some other
  // action both are written out with labels.
  const isWritten = Object.keys(actions).some(action => !columns.includes(action))
  const nameOf = (key: string) => names[key] ?? labelOf(key)

  // Actions and fields count together, so the box for the whole section is full only when its
  // fields are on as well.
  const flags = [...Object.values(actions), ...Object.values(fields)]
  // Flags 1, 1 tick the box, 1, 0 make it indeterminate and 0, 0 leave it empty. A click on an
  // indeterminate box turns everything on, because isAll is false then. With no flags at all,
  // every() gives true.
  const isAll = flags.every(Boolean)
  // Keeps the keys and replaces the values: { add: 0, edit: 1 } with flag 1 becomes { add: 1,
  // edit: 1 }. No right is added that the section doesn't have.
  const every = (keys: object, flag: 0 | 1) => Object.fromEntries(Object.keys(keys).map(key => [key, flag]))
  // Unlike a single tick, this sends each flag of the section, including those that already have
  // the value.
  const setAll = (flag: 0 | 1) => onChange({ ...row, actions: every(actions, flag), fields: every(fields, flag) })

  /** On a phone a section repeats its actions below, and a label names the first box with its id alone. */
  const tick = (part: 'actions' | 'fields', key: string, label?: string, isRepeated = false) => (
    <Checkbox
      key={key}
      id={isRepeated ? undefined : `${key}${_id}`}
      className={type}
      classNames={{ root: changed?.[part]?.[key] === undefined ? '' : styles.changed }}
      aria-label={label ? undefined : `${nameOf(type)}: ${nameOf(key)}`}
      label={label}
      checked={row[part]?.[key] === 1}
      onChange={event =>
        onChange({ ...row, actions: {}, fields: {}, [part]: { [key]: event.currentTarget.checked ? 1 : 0 } })
      }
    />
  )
  // Drawn twice while the section is open. The copy with a label is the one in the phone block and
  // goes without an id, since an id may occur only once in a document.
  const all = (label?: string) => (
    <Checkbox
      id={label ? undefined : `${type}${_id}`}
      className="main"
      aria-label={`${nameOf(type)}: ${t('field_active')}`}
      label={label}
      checked={isAll}
      indeterminate={!isAll && flags.some(Boolean)}
      onChange={() => setAll(isAll ? 0 : 1)}
    />
  )

  // A field counts as hidden when its flag is 0.
  const hidden = fieldKeys.filter(key => !fields[key])
  // With five fields of which two are hidden, seen is 3 and all is 5.
  const seen = t('fieldsSeen', { seen: fieldKeys.length - hidden.length, all: fieldKeys.length })
  // Goes into the short summary beside the section's name, along with the count of visible fields
  // if there are any.
  const granted = Object.keys(actions).filter(action => actions[action])
  // The detail cell spans columns.length + 3: the action columns plus the section name, the box
  // for all and the fields cell. With seven actions that is 10, and it follows when an action is
  // added to the list; another fixed column would need the 3 changed.
  return (
    <Fragment>
      <tr data-open={isOpen || undefined}>
        <th scope="row">
          <button
            type="button"
            className={styles.open}
            aria-expanded={isOpen}
            data-empty={fieldKeys.length === 0 || undefined}
            onClick={onOpen}
          >
            <IconChevronRight className={styles.arrow} aria-hidden />
            <span>{nameOf(type)}</span>
            <span className={styles.short}>
              {[granted.map(labelOf).join(', '), fieldKeys.length > 0 && seen].filter(Boolean).join(' · ')}
            </span>
          </button>
        </th>
        <td className={styles.all}>{all()}</td>
        {isWritten ? (
          <td colSpan={columns.length} className={styles.written}>
            <div>{Object.keys(actions).map(action => tick('actions', action, labelOf(action)))}</div>
          </td>
        ) : (
          columns.map(action => (
            <td key={action} className={styles.tick}>
              {action in actions && tick('actions', action)}
            </td>
          ))
        )}
        <td className={styles.fields}>
          {fieldKeys.length > 0 && hidden.length === 0 && <b>{t('allFieldsSeen')}</b>}
          {hidden.length > 0 && (
            <>
              <b>{seen}</b> {t('hiddenFields', { names: hidden.map(nameOf).join(', ') })}
            </>
          )}
        </td>
      </tr>
      {isOpen && (
        <tr className={styles.detail} data-empty={fieldKeys.length === 0 || undefined}>
          <td colSpan={columns.length + 3}>
            <div className={styles.phone}>
              {all(t('field_active'))}
              <h2>{t('action_group')}</h2>
              <div className={styles.grid}>
                {Object.keys(actions).map(key => tick('actions', key, labelOf(key), true))}
              </div>
              {fieldKeys.length > 0 && <h2>{t('all_properties')}</h2>}
            </div>
            <div className={styles.grid}>{fieldKeys.map(key => tick('fields', key, nameOf(key)))}</div>
          </td>
        </tr>
      )}
    </Fragment>
  )
})
