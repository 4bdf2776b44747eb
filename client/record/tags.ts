import { Tags } from 'client/platform/collections'
import { chosenTags } from 'model/record/tags'

/** What a form shows of a record's tags. */
export const tagNames = (ids: readonly string[] = []) => ids.flatMap(id => Tags.get(id)?.name ?? [])

/** What a form sends for typed names. */
export const tagIdsOf = (names: readonly string[], before?: readonly string[]) => chosenTags(names, Tags.find(), before)
