/*
 * Shows deals as rows of a paged list and as cards of a board, and answers counting, export,
 * removal of several and the order of stages. Each of the two list descriptions turns a deal into
 * cells, and the shared functions for lists and boards take such a description together with the
 * request.
 */
import { answers, feeds } from 'backend/platform/answers'
import { exportOf } from 'backend/record/exports'
import { countOf, pageOf, type RecordList } from 'backend/record/lists'
import { removeRecords } from 'backend/record/removal'
import { boardOf, orderStages } from 'backend/staged/boards'
import { cardCells, openFirstOrder, stagedCells } from 'backend/staged/rows'
import { type DealCard, type DealRow, dealListMethods, dealListPublications } from 'model/deals/dealList'
import { dealFieldKeys } from 'model/deals/kind'
import { openFirst } from 'model/staged/rows'

/**
 * Both the paged list and the export are given this description, so a change here has to suit
 * both.
 */
const dealList: RecordList<'deal', DealRow> = {
  kind: 'deal',
  orders: { [openFirst]: openFirstOrder },
  // The name comes after the spread, so it wins over a cell of the same key.
  row: (deal, names) => ({ ...stagedCells('deal', deal, names), leadname: deal.leadname }),
}

export const dealCards: RecordList<'deal', DealCard> = {
  kind: 'deal',
  // Cards are built from cardCells instead of stagedCells, so a cell added to the rows does not
  // appear here by itself.
  row: (deal, names) => ({ ...cardCells('deal', deal, names), leadname: deal.leadname }),
}

export const dealListAnswers = answers(dealListMethods, {
  getSearchLeadsCount: (me, search) => countOf(me, 'deal', search),
  removeLeads: (me, ids) => removeRecords(me, 'deal', ids),
  prepareExportDataLead: (me, request) => exportOf(me, dealList, dealFieldKeys, request),
  changeLinesIndex: (me, pipeline, order) => orderStages(me, 'deal', pipeline, order),
})

export const dealListFeeds = feeds(dealListPublications, {
  getLeads: (me, ...page) => ({ all_leads: pageOf(me, dealList, ...page) }),
  kanbanLead: (me, ...board) => boardOf(me, dealCards, ...board),
})
