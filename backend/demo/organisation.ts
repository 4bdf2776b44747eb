import { BranchRecord, SupplierRecord } from 'model/organisation/organisation'
import { day, saved } from './chance'

export const branches = [
  { _id: 'bakuBranch', name: 'Bakı ofisi', address: 'Bakı, Binəqədi şossesi 41', stores: ['centralStore', 'oldStore'] },
  { _id: 'ganjaBranch', name: 'Gəncə filialı', address: 'Gəncə, Sənaye küçəsi 5', stores: ['ganjaStore'] },
].map(({ stores, ...branch }) =>
  saved(BranchRecord, {
    ...branch,
    responsibleUser: 'demoUsermanager',
    contactPerson: {},
    settings: { stores, active: true },
    createdAt: day(-380, 10),
  }),
)

export const suppliers = [
  { _id: 'teaSupplier', name: 'Lənkəran Çay Tədarük' },
  { _id: 'nutSupplier', name: 'Zaqatala Fındıq MMC' },
  { _id: 'machineSupplier', name: 'Anadolu Mətbəx Avadanlığı' },
].map(supplier =>
  saved(SupplierRecord, {
    ...supplier,
    responsibleUser: 'demoUsermanager',
    contactPerson: {},
    legalRequisite: {},
    bankRequisite: {},
    createdAt: day(-360, 10),
  }),
)
