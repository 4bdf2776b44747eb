import { t } from 'client/platform/texts'
import { failReasonName, personName } from 'client/record/names'

/** What records have in common that are counted together, and what it is called where they say nothing. */
const names: Record<string, (id: string) => string> = {
  by_users: id => personName(id) || t('cavabdehi_olmayan'),
  by_authors: id => personName(id) || t('statistics.no_author'),
  by_fail_reasons: id => failReasonName(id) || t('statistics.other'),
  by_deadline: days => t('day', { count: Number(days) }),
}

export const groupName = (option: string, id: string | number) => names[option]?.(String(id)) ?? String(id)
