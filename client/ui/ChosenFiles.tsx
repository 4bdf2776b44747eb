import type { ComponentProps } from 'react'

interface ChosenFilesProps extends Omit<ComponentProps<'input'>, 'type' | 'onChange'> {
  onChoose(files: File[]): void
}

/** The browser's own field for files, which a button beside it opens. */
export const ChosenFiles = ({ onChoose, ...field }: ChosenFilesProps) => (
  <input
    {...field}
    type="file"
    hidden
    // Else a dialog would want to begin with it.
    tabIndex={-1}
    onChange={({ currentTarget }) => {
      onChoose([...(currentTarget.files ?? [])])
      // Else the same file could not be chosen again.
      currentTarget.value = ''
    }}
  />
)
