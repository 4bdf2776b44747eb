import { Properties, Property } from 'client/ui/Properties'
import { observer } from 'mobx-react-lite'
import type { ListColumn } from './ListTable'

interface RowFactsProps<Row> {
  row: Row
  columns: readonly ListColumn<Row>[]
  /** Columns that are told elsewhere. */
  without: readonly string[]
}

/** All that the table tells of a row, and lets one do with it, where there is no room for a table. */
export const RowFacts = observer(function RowFacts<Row>({ row, columns, without }: RowFactsProps<Row>) {
  return (
    <Properties>
      {columns
        .filter(({ key }) => !without.includes(key))
        .map(({ key, title, cell }) => ({ key, title, value: cell(row) }))
        .filter(({ value }) => value)
        .map(({ key, title, value }) => (
          <Property key={key} label={title} isLong>
            {value}
          </Property>
        ))}
    </Properties>
  )
})
