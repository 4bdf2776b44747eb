import { showAlert } from 'client/platform/alerts'
import { Tags } from 'client/platform/collections'
import { call } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { CallError } from 'live/CallError'
import type { TagRecord } from 'model/record/dictionaries'
import { chosenTags } from 'model/record/tags'

/** What a form shows of a record's tags. */
export const tagNames = (ids: readonly string[] = []) => ids.flatMap(id => Tags.get(id)?.name ?? [])

/** The ids that a record keeps for typed names. Save the record first, then the new tags with `addTags`. */
export const tagIdsOf = (names: readonly string[], before: readonly string[] = []) =>
  chosenTags(names, Tags.find(), before)

/** Stores tags that a saved record names already. It may be repeated, so one failure is not the end. */
export async function addTags(tags: TagRecord[]) {
  if (tags.length === 0) return
  try {
    await call('addTags', tags).catch(() => call('addTags', tags))
  } catch (error) {
    if (!(error instanceof CallError)) throw error
    showAlert('danger', t('error'))
  }
}
