/*
 * Puts the sales settings together as one row of tabs: pipelines, branches, suppliers and legal
 * entities bring pages of their own, while the other tabs share EntryListPage and tell it by `of`
 * which list to show.
 */
import { BranchList } from 'client/organisation/BranchList'
import { LegalEntityList } from 'client/organisation/LegalEntityList'
import { SupplierList } from 'client/organisation/SupplierList'
import { type SettingsTab, SettingsTabs } from 'client/record/settings/SettingsTabs'
import { EntryListPage } from './EntryListPage'
import { DealPipelines, ProjectPipelines } from './pipelines/pages'

/**
 * Stands outside the component so that the arrow functions in it are made once. Made during a
 * render, each would be a new component type to React, which would mount the page anew and lose
 * its state.
 */
const tabs: SettingsTab[] = [
  { path: 'pipelineLead', label: 'pipelineLead', Page: DealPipelines },
  { path: 'pipelineProject', label: 'pipelineProject', Page: ProjectPipelines },
  { path: 'branch', label: 'relBranch', Page: BranchList },
  { path: 'supplier', label: 'suppliers', Page: SupplierList },
  { path: 'legalEntity', label: 'legalEntities', Page: LegalEntityList },
  {
    path: 'lead_fail_reason',
    label: 'menu.sozlesmenin_bitme_sebebi',
    Page: () => <EntryListPage of="failReason" />,
  },
  { path: 'taxTypes', label: 'menu.taxTypes', Page: () => <EntryListPage of="tax" /> },
  { path: 'manufacturer', label: 'manufacturers', Page: () => <EntryListPage of="manufacturer" /> },
  { path: 'productOptions', label: 'productOptions', Page: () => <EntryListPage of="productOption" /> },
  { path: 'storetypes', label: 'storeTypes', Page: () => <EntryListPage of="storeType" /> },
]

export const SalesSettings = () => <SettingsTabs title="sales_settings" tabs={tabs} />
