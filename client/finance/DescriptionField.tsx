/*
 * Wraps LimitedLines with the settings that descriptions share. The caller's props are spread
 * last, so they win over the id, label or number of rows given here.
 */
import { t } from 'client/platform/texts'
import { LimitedLines } from 'client/ui/LimitedText'
import { observer } from 'mobx-react-lite'
import type { ComponentProps } from 'react'

/**
 * Without `maxLength`, so that the types keep a caller from changing the limit of 200.
 */
type DescriptionFieldProps = Omit<ComponentProps<typeof LimitedLines>, 'maxLength'>

/** What an expense, an income or a report is about. */
export const DescriptionField = observer(function DescriptionField(field: DescriptionFieldProps) {
  return (
    <LimitedLines
      id="description"
      name="description"
      label={t('report.description')}
      placeholder={t('report.description')}
      maxLength={200}
      rows={4}
      resize="vertical"
      {...field}
    />
  )
})
