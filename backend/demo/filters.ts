/*
 * Builds the saved filters of the demo from short descriptions, giving them one responsible user
 * and filling in what their conditions have in common.
 */
import { type FilterCondition, SavedFilter } from 'model/record/filters'
import { saved } from './chance'

type Asked = Pick<FilterCondition, 'field' | 'queryValue'> & { condition?: FilterCondition['condition'] }

/**
 * Condition ids are the filter's id and a position, as in `exhibitionContacts1`. A condition that
 * names no `condition` becomes 'included'; the second one there keeps its 'notIncluded'.
 */
const filter = (_id: string, type: SavedFilter['type'], name: string, groupId: string, asked: Asked[]) =>
  saved(SavedFilter, {
    _id,
    type,
    name,
    groupId,
    responsibleUser: 'demoUsermanager',
    allConditions: asked.map(({ condition = 'included', ...rest }, index) => ({
      _id: `${_id}${index}`,
      mainType: type,
      condition,
      ...rest,
    })),
  })

export const savedFilters = [
  filter('vipContacts', 'contact', 'VIP müştərilər', 'none', [{ field: 'tagIds', queryValue: ['vip'] }]),
  filter('exhibitionContacts', 'contact', 'Sərgidən gələnlər', 'none', [
    { field: 'contactSource', queryValue: 'exhibition' },
    { field: 'tagIds', queryValue: ['latePayer'], condition: 'notIncluded' },
  ]),
  filter('latePayers', 'company', 'Ödənişi gecikənlər', 'managers', [{ field: 'tagIds', queryValue: ['latePayer'] }]),
  filter('openDeals', 'lead', 'Açıq sövdələşmələr', 'none', [{ field: 'status', queryValue: 'null' }]),
]
