import { useDebouncedValue } from '@mantine/hooks'
import { useAnswer } from 'client/platform/answer'
import { call } from 'client/platform/connection'
import type { FieldKey } from 'model/record/fieldKeys'
import type { ImportRequest } from 'model/record/imports'
import { useState } from 'react'
import { fileErrors, importCount, rowErrors } from './importErrors'

interface Trial {
  asked: string
  /** How many rows would arrive. */
  count: string
  /** What would be left out, a sentence each. */
  errors: string[]
  /** How many entries would be made, by the field that names them. */
  added: Record<string, number>
}

/** What an import would come to, while its columns are matched. Use it inside an `observer`. */
export function useImportTrial(request: ImportRequest | undefined, fields: readonly FieldKey[]): Trial | undefined {
  const wanted = JSON.stringify(request)
  const [asked] = useDebouncedValue(wanted, 300)
  const [told, setTold] = useState<Trial>()
  useAnswer(
    async () => {
      if (!asked) return undefined
      const log = await call('checkImport', JSON.parse(asked))
      const errors = [...fileErrors(log), ...rowErrors(log, fields)]
      return { asked, count: importCount(log), errors, added: log.added ?? {} }
    },
    setTold,
    [asked],
  )
  return told?.asked === wanted ? told : undefined
}
