import { useDebouncedValue } from '@mantine/hooks'
import { useAnswer } from 'client/platform/answer'
import { call } from 'client/platform/connection'
import type { FieldKey } from 'model/record/fieldKeys'
import type { ImportRequest } from 'model/record/imports'
import { useState } from 'react'
import { fileErrors, rowErrors } from './importErrors'

/** What an import would leave out, a sentence each, while its columns are matched. Use it inside an `observer`. */
export function useImportTrial(request: ImportRequest | undefined, fields: readonly FieldKey[]): string[] {
  const wanted = JSON.stringify(request)
  const [asked] = useDebouncedValue(wanted, 300)
  const [told, setTold] = useState<{ asked: string; errors: string[] }>()
  useAnswer(
    async () => {
      if (!asked) return undefined
      const log = await call('checkImport', JSON.parse(asked))
      return { asked, errors: [...fileErrors(log), ...rowErrors(log, fields)] }
    },
    setTold,
    [asked],
  )
  return told && told.asked === wanted ? told.errors : []
}
