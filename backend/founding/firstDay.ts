/*
 * Fills the tables of a new company with its first records: a pipeline each for deals and
 * projects, a user group, contact sources, fail reasons and expense categories. Their names come
 * from `names` in the language given, and the inner `add` writes them under the tenant. It opens
 * no transaction of its own; `foundCompany` calls it within the one that also stores the company
 * and its owner, so they are kept or dropped together.
 */
import { ExpenseCategories } from 'backend/finance/kinds'
import { type Kind, UserGroups } from 'backend/platform/kinds'
import type { Store } from 'backend/platform/store'
import { ContactSources, FailReasons } from 'backend/record/kinds'
import { Pipelines, PlanningPipelines } from 'backend/staged/kinds'
import type { Document } from 'live/selector'
import { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'
import { FinanceCategoryRecord } from 'model/finance/finance'
import { newId } from 'model/platform/ids'
import type { LanguageCode } from 'model/platform/reference'
import { clean } from 'model/platform/schema'
import { ValueRecord } from 'model/record/dictionaries'
import { accessRows } from 'model/salesSettings/accessRows'

/** What nobody can sell without. The company changes and deletes it as it likes. */
const names = {
  az: {
    deals: { pipe: 'Satış', stages: ['Yeni müraciət', 'Təklif göndərilib', 'Razılaşdırılıb'] },
    projects: { pipe: 'Sifarişlər', stages: ['Görüləcək', 'İcradadır', 'Hazırdır'] },
    group: 'Əməkdaşlar',
    sources: ['Tövsiyə', 'Sayt', 'Telefon zəngi'],
    failReasons: ['Baha gəldi', 'Cavab vermir'],
    expenses: ['Mal', 'İcarə', 'Əməkhaqqı', 'Digər'],
  },
  en: {
    deals: { pipe: 'Sales', stages: ['New request', 'Offer sent', 'Agreed'] },
    projects: { pipe: 'Orders', stages: ['To do', 'In progress', 'Done'] },
    group: 'Employees',
    sources: ['Recommendation', 'Website', 'Phone call'],
    failReasons: ['Too expensive', 'No answer'],
    expenses: ['Goods', 'Rent', 'Salaries', 'Other'],
  },
  ru: {
    deals: { pipe: 'Продажи', stages: ['Новая заявка', 'Предложение отправлено', 'Согласовано'] },
    projects: { pipe: 'Заказы', stages: ['Предстоит', 'В работе', 'Готово'] },
    group: 'Сотрудники',
    sources: ['Рекомендация', 'Сайт', 'Телефонный звонок'],
    failReasons: ['Слишком дорого', 'Не отвечает'],
    expenses: ['Товары', 'Аренда', 'Зарплата', 'Прочее'],
  },
} satisfies Record<LanguageCode, unknown>

/** What a new company finds, in its owner's language. */
export function addFirstDay(store: Store, tenant: string, language: LanguageCode) {
  // There is no fallback: `satisfies` makes a new `LanguageCode` fail to compile until it has its
  // names here.
  const { deals, projects, group, sources, failReasons, expenses } = names[language]
  // Writes without looking at what is there. A second call for the same tenant would add another
  // group and the fail reasons once more, since their ids are made anew.
  function add<Doc extends Document>(kind: Kind<Doc>, ...documents: Doc[]) {
    for (const document of documents) store.database.put(store.table(kind, tenant), document)
  }
  // Positions count from 1, in the order of `stages`: in English, 'New request' gets 1, 'Offer
  // sent' 2 and 'Agreed' 3. Reordering the names above therefore reorders the stages.
  const pipeline = ({ pipe, stages }: typeof deals) => ({
    pipe,
    index: 1,
    lines: stages.map((name, index) => ({ name, index: index + 1 })),
  })
  add(Pipelines, clean(PipelineRecord, pipeline(deals)))
  add(PlanningPipelines, clean(PlanningPipelineRecord, pipeline(projects)))
  add(UserGroups, { _id: newId(), name: group, access: accessRows([]) })
  add(ContactSources, ...sources.map(value => clean(ValueRecord, { value })))
  add(FailReasons, ...failReasons.map(name => ({ _id: newId(), name })))
  add(ExpenseCategories, ...expenses.map(name => clean(FinanceCategoryRecord, { name })))
}
