/*
 * Puts together the search form for deals: its own controls stand before, between and after the
 * two groups that `ofDeals` supplies, and `own` closes the list. The probability is one control
 * over two names, its start and its end.
 */
import { own, ticked } from 'client/record/search/commonControls'
import { from, percents, pipeline, record, searchForm, stage, text, wholeIn } from 'client/record/search/controls'
import { ofDeals } from 'client/staged/search'
import { can, canSee } from 'model/accounts/rights'

export const dealSearch = searchForm('deal', [
  text('leadname', 'lead_name', 'lead.sozlesme_ad'),
  ...ofDeals.first,
  pipeline('lead_pipeline', 'sector_select_lead_pipeline', 'lead.qif', { isListOnly: true }),
  stage('lead_line', 'sector_select_lead', 'lead.merhele', { needs: ticked('deals', 'pipe'), isListOnly: true }),
  record('product', 'product_or_barcode', 'product.name', {
    of: 'product',
    isOpen: true,
    // Searching by product takes both rights: to see offers, and to see the products in them.
    needs: rights => can(rights, 'offers', 'show') && canSee(rights, 'offers', 'products'),
  }),
  ...ofDeals.last,
  percents('lead_perc_start', 'lead_perc', 'lead.sozlesme_ehtimali', {
    names: ['lead_perc_start', 'lead_perc_end'],
    read: from('lead_perc_start', 'lead_perc_end', wholeIn),
  }),
  own,
])
